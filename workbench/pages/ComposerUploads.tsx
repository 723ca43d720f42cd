/*
 * Shows the message composer with attachments at different points of an upload, followed by
 * progress rings and replies that quote attachments. Each entry of `STAGES` pairs a name with a
 * `prepare` function that fills the composer's attachment manager. `holding` inserts attachments
 * in a state that is already settled, while `uploading` runs them through the manager's own upload
 * against a service that is being held. The page maps these tables to elements, so a new case
 * needs just a new entry.
 */
import { CircularProgressIndicator, Reply, useTheme } from '../../chat';
import type { LocalAttachment, MessageComposer, UploadState } from '../../clients/chat';
import {
  makeAttachment,
  makeLocalAttachment,
  makeMessage,
  people,
  picture,
} from '../../clients/chat/testing';
import { ComposerStage, type ComposerStageProps } from '../ComposerStage';
import { State, States } from '../States';

const photo = (state: UploadState, seed = 1) => makeLocalAttachment(state, { uri: picture(seed) });
const video = (state: UploadState) =>
  makeLocalAttachment(state, {
    duration: 42_000,
    name: 'steps.mp4',
    thumb_url: picture(4),
    type: 'video/mp4',
  });
const file = (state: UploadState, size = 2_400_000) =>
  makeLocalAttachment(state, { name: 'Train tickets to the sea.pdf', size, type: 'application/pdf' });

/**
 * Takes the attachments first and the composer later, so a stage can be described in the table
 * before its composer exists.
 */
const holding =
  (...attachments: LocalAttachment[]) =>
  ({ attachmentManager }: MessageComposer) =>
    attachmentManager.upsertAttachments(attachments);

/**
 * Takes the hold before the first upload starts, so that each of them begins against a held
 * service. The promises are dropped rather than awaited, which lets several uploads run side by
 * side.
 */
const uploading =
  (...attachments: LocalAttachment[]): ComposerStageProps['prepare'] =>
  ({ attachmentManager }, _, service) => {
    const release = service.hold('upload');
    for (const attachment of attachments) void attachmentManager.uploadFile(attachment);
    // `service.uploads` is read when the timer fires, not when it is set, so uploads registered
    // during those 300 ms get the progress too.
    const timer = setTimeout(() => {
      for (const upload of service.uploads) upload.progress(60);
    }, 300);
    // Undoes both side effects: the timer can no longer report progress, and the hold is given
    // back.
    return () => {
      clearTimeout(timer);
      release();
    };
  };

/**
 * The names also serve as React keys, so no two may be equal.
 */
const STAGES: ComposerStageProps[] = [
  { name: 'Uploaded', prepare: holding(photo('finished'), video('finished')) },
  { name: 'Uploading', prepare: uploading(photo('pending'), video('pending')) },
  { name: 'Failed and refused', prepare: holding(photo('failed'), photo('blocked', 2), video('failed')) },
  {
    name: 'Ten photos',
    prepare: holding(...Array.from({ length: 10 }, (_, seed) => photo('finished', seed))),
  },
  { name: 'A file', prepare: holding(file('finished')) },
  { name: 'A file uploading', prepare: uploading(file('pending')) },
  { name: 'A file that failed', prepare: holding(file('failed')) },
  { name: 'A file that is too large', prepare: uploading(file('pending', 900_000_000)) },
];

const QUOTED = [
  makeMessage({ user: people.anna }),
  makeMessage({ attachments: [makeAttachment.video()], text: '' }),
  makeMessage({ attachments: [makeAttachment.file()], text: '' }),
];

export default function ComposerUploads() {
  const { semantics } = useTheme().theme;
  return (
    <States>
      {STAGES.map((stage) => (
        <ComposerStage key={stage.name} {...stage} />
      ))}
      <State name="The ring" row>
        {[undefined, 0, 40, 100].map((progress) => (
          <CircularProgressIndicator
            backgroundColor={semantics.backgroundCoreElevation0}
            filledColor={semantics.accentPrimary}
            key={String(progress)}
            progress={progress}
            size={28}
            strokeWidth={3}
            unfilledColor={semantics.borderCoreDefault}
          />
        ))}
      </State>
      <State name="Quoted attachments">
        {QUOTED.map((message) => (
          <Reply key={message.id} mode="reply" quotedMessage={message} />
        ))}
      </State>
    </States>
  );
}
