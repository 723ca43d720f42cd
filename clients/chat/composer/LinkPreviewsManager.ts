import { type Cancel, isNetworkError } from '../../shared';
import { parseLinksFromText } from '../links';
import { FileTypes, type MessageAttachment } from '../records';
import { StateStore } from '../store/StateStore';
import { mapAddresses } from '../transport/FileAddresses';
import type { MessageComposer } from './MessageComposer';

export interface LinkPreview {
  og_scrape_url: string;
  title?: string;
  text?: string;
  image_url?: string;
  thumb_url?: string;
  status: 'loading' | 'loaded' | 'failed' | 'dismissed';
}

const TYPING_PAUSE_MS = 500;
const MOST_LINKS = 3;

function webLinksIn(text: string): string[] {
  if (!/[.:]/.test(text)) return [];
  const urls = parseLinksFromText(text)
    .map(({ url }) => url)
    .filter((url) => /^https?:/i.test(url));
  return [...new Set(urls)].slice(0, MOST_LINKS);
}

const toCard = ({ status: _, ...card }: LinkPreview): MessageAttachment => ({
  ...card,
  type: FileTypes.Image,
  title_link: card.og_scrape_url,
});

export class LinkPreviewsManager {
  /** By address, in the order of the text. */
  readonly state = new StateStore<{ previews: Map<string, LinkPreview> }>({ previews: new Map() });
  private cancelReading?: Cancel;
  private readonly underWay = new Map<string, Promise<LinkPreview>>();

  constructor(private readonly composer: MessageComposer) {}

  static previewIsLoaded(preview: LinkPreview): boolean {
    return preview.status === 'loaded';
  }

  static previewIsLoading(preview: LinkPreview): boolean {
    return preview.status === 'loading';
  }

  private get previews(): Map<string, LinkPreview> {
    return this.state.getLatestValue().previews;
  }

  /** It stays dismissed for as long as its address stands in the text. */
  dismissPreview(url: string): void {
    const preview = this.previews.get(url);
    if (preview) this.put({ ...preview, status: 'dismissed' });
  }

  /** Reads the links of the text once the typing pauses, so that half an address is not asked for. */
  follow(text: string): void {
    this.cancelReading?.();
    this.cancelReading = this.composer.client.timers.after(TYPING_PAUSE_MS, () => this.readLinksOf(text));
  }

  /** Takes the previews that a draft or message carries; its other links were sent without, and stay so. */
  load(text: string, attachments: MessageAttachment[]): void {
    this.cancelReading?.();
    this.publish(
      webLinksIn(text).map((url) => {
        const card = attachments.find(({ og_scrape_url }) => og_scrape_url === url);
        return { ...card, og_scrape_url: url, status: card ? 'loaded' : 'dismissed' };
      }),
    );
  }

  /** The card that the writer sees, unless its address has left the text since. */
  attachmentsFor(text: string): MessageAttachment[] {
    const shown = [...this.previews.values()].find(LinkPreviewsManager.previewIsLoaded);
    if (!shown || !webLinksIn(text).includes(shown.og_scrape_url)) return [];
    return [toCard(shown)];
  }

  /** The card of a link that is sent before it could be read. Never rejects, and gives up on a slow page. */
  async lateCardFor(text: string): Promise<MessageAttachment | undefined> {
    if (this.attachmentsFor(text).length > 0) return undefined;
    const url = webLinksIn(text).find((each) => (this.previews.get(each)?.status ?? 'loading') === 'loading');
    if (!url) return undefined;
    const { timers } = this.composer.client;
    const preview = await Promise.race([this.fetch(url), timers.sleep(timers.timing.linkCardLimit)]);
    return preview && LinkPreviewsManager.previewIsLoaded(preview) ? toCard(preview) : undefined;
  }

  private readLinksOf(text: string): void {
    const known = this.previews;
    const previews = webLinksIn(text).map(
      (url): LinkPreview => known.get(url) ?? { og_scrape_url: url, status: 'loading' },
    );
    this.publish(previews);
    for (const preview of previews) if (!known.has(preview.og_scrape_url)) void this.read(preview);
  }

  /** Without a connection it goes on loading, and is asked for again when that is back. */
  private async read(loading: LinkPreview): Promise<void> {
    const isWanted = () => this.previews.get(loading.og_scrape_url) === loading;
    const preview = await this.fetch(loading.og_scrape_url);
    if (!isWanted()) return;
    if (!LinkPreviewsManager.previewIsLoading(preview)) return this.put(preview);
    const { unsubscribe } = this.composer.client.on('connection.recovered', () => {
      unsubscribe();
      if (isWanted()) void this.read(loading);
    });
  }

  /** A message that is sent meanwhile waits for the same answer: asked for anew, that of a slow page would come too late. */
  private fetch(url: string): Promise<LinkPreview> {
    const fetching = this.underWay.get(url) ?? this.request(url).finally(() => this.underWay.delete(url));
    this.underWay.set(url, fetching);
    return fetching;
  }

  private async request(url: string): Promise<LinkPreview> {
    const { api, addresses } = this.composer.client;
    try {
      const link = await api.request('readLink', { url });
      const hasContent = link.title || link.text || link.image_url;
      const card = mapAddresses(link, addresses.toAbsolute);
      return { ...card, og_scrape_url: url, status: hasContent ? 'loaded' : 'failed' };
    } catch (error) {
      return { og_scrape_url: url, status: isNetworkError(error) ? 'loading' : 'failed' };
    }
  }

  private put(preview: LinkPreview): void {
    this.state.next({ previews: new Map(this.previews).set(preview.og_scrape_url, preview) });
  }

  private publish(previews: LinkPreview[]): void {
    const held = [...this.previews.values()];
    if (held.length === previews.length && held.every((preview, index) => preview === previews[index]))
      return;
    this.state.next({ previews: new Map(previews.map((preview) => [preview.og_scrape_url, preview])) });
  }
}
