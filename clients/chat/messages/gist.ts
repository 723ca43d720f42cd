import { type AttachmentRecord, editableOf, type MessageContent } from '../../protocol';

const addressOf = ({ image_url, asset_url, og_scrape_url }: AttachmentRecord) =>
  image_url ?? asset_url ?? og_scrape_url;

/** Differs whenever an edit has something to save. Files count by their addresses: the service drops some details. */
export function gistOf(content: MessageContent): string {
  const { attachments, ...rest } = editableOf(content);
  return JSON.stringify({ ...rest, files: attachments?.map(addressOf) });
}
