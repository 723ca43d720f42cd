import { connectFakeClient, type FakeService } from '../../testing';
import type { MessageComposer } from '../MessageComposer';

/** Anna with the family's group on screen, until the test ends. */
export async function openComposer(service?: FakeService, cid?: string) {
  const setup = await connectFakeClient(service);
  onTestFinished(() => setup.client.disconnectUser());
  const channel = await setup.open(cid);
  const composer = channel.messageComposer;
  const leave = composer.registerSubscriptions();
  return { ...setup, channel, composer, leave };
}

/** A "|" in the text marks the caret, which is otherwise at the end. */
export function type({ textComposer }: MessageComposer, typed: string): void {
  const text = typed.replace('|', '');
  const caret = typed.includes('|') ? typed.indexOf('|') : text.length;
  textComposer.handleChange({ text, selection: { start: caret, end: caret } });
}

export const suggested = ({ textComposer }: MessageComposer) =>
  textComposer.state.getLatestValue().suggestions?.searchSource.state.getLatestValue().items;

export const chooseFirst = (composer: MessageComposer) =>
  composer.textComposer.handleSelect(suggested(composer)![0]!);
