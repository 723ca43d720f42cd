/*
 * Shows the details of a group chat after filling it with shared media, files and pinned messages.
 * The filling happens in an effect, on the service that the fake chat provides, and so reaches the
 * details after their first render.
 */
import { useEffect } from 'react';
import { ChannelDetails } from '../../chat';
import { FAMILY_CID, type FakeService, makeAttachment, minutesAgo } from '../../clients/chat/testing';
import { DetailsStage } from '../DetailsStage';
import { useFakeChat } from '../fakeChat';

const { file, image, video } = makeAttachment;

/**
 * Lena doubles as the mark that the chat is already filled. Without that check, a second run on
 * the same service would add everything again.
 */
function share(service: FakeService) {
  if (service.users.has('lena')) return;
  service.setUser({ id: 'lena', name: 'Aunt Lena' });
  // Sixty messages, each with a PDF from 'Recipe 1.pdf' to 'Recipe 60.pdf'. Seeds divisible by
  // seven, 0 to 56, bring nine videos, and the other 51 bring images.
  for (let seed = 0; seed < 60; seed++) {
    const attachments = [seed % 7 ? image({ seed }) : video(), file({ title: `Recipe ${seed + 1}.pdf` })];
    service.say(FAMILY_CID, seed % 2 ? 'ben' : 'rose', {
      attachments,
    });
  }
  for (const text of [
    'The key is in the shed',
    'Lunch on Sunday is at one, and please bring the folding chairs',
  ])
    service.say(FAMILY_CID, 'otto', { pinned_at: minutesAgo(1), text });
}

/** Its rows and buttons open all the sub-screens, with several pages of files and photos. */
export default function ChannelDetailsGroup() {
  const { service } = useFakeChat();
  useEffect(() => share(service), [service]);
  return (
    <DetailsStage>
      <ChannelDetails onBack={() => history.back()} />
    </DetailsStage>
  );
}
