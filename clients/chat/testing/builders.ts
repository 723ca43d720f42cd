import { nowNs } from '../../protocol';
import { generateRandomId } from '../../shared';
import type { LocalAttachment, Message, MessageAttachment, PickedFile, UploadState } from '../records';
import { toLocalAttachment, withUploadState } from '../uploads/localAttachment';
import { FAMILY_CID, people } from './people';
import { picture } from './picture';

type Patch = Partial<MessageAttachment>;

/** A message in the form that views read, by default a received one from Ben. */
export function makeMessage(patch: Partial<Message> = {}): Message {
  const created_at = patch.created_at ?? nowNs();
  return {
    id: generateRandomId(),
    cid: FAMILY_CID,
    type: 'regular',
    status: 'received',
    text: 'See you on Sunday',
    user: people.ben,
    attachments: [],
    created_at,
    updated_at: created_at,
    ...patch,
  };
}

export const makeAttachment = {
  image: ({
    width = 1200,
    height = 900,
    seed = 1,
    ...patch
  }: Patch & PictureShape = {}): MessageAttachment => ({
    type: 'image',
    title: 'photo.jpg',
    image_url: picture(seed, width, height),
    original_width: width,
    original_height: height,
    custom: { mime_type: 'image/jpeg', file_size: 840_000 },
    ...patch,
  }),
  video: (patch: Patch = {}): MessageAttachment => ({
    type: 'video',
    title: 'first-steps.mp4',
    asset_url: 'https://files.example/first-steps.mp4',
    thumb_url: picture(4, 1280, 720),
    original_width: 1280,
    original_height: 720,
    duration: 42_000,
    custom: { mime_type: 'video/mp4', file_size: 12_400_000, duration: 42_000 },
    ...patch,
  }),
  file: (patch: Patch = {}): MessageAttachment => ({
    type: 'file',
    title: 'Train tickets.pdf',
    asset_url: 'https://files.example/tickets.pdf',
    custom: { mime_type: 'application/pdf', file_size: 2_400_000 },
    ...patch,
  }),
  voiceRecording: (patch: Patch = {}): MessageAttachment => ({
    type: 'voiceRecording',
    title: 'audio_recording.aac',
    asset_url: 'https://files.example/recording.aac',
    custom: {
      mime_type: 'audio/aac',
      file_size: 96_000,
      duration: 12.5,
      waveform_data: [0.2, 0.7, 0.4, 0.9],
    },
    ...patch,
  }),
  link: (patch: Patch = {}): MessageAttachment => ({
    type: 'image',
    og_scrape_url: 'https://recipes.example/apple-pie',
    title_link: 'https://recipes.example/apple-pie',
    title: 'The best apple pie',
    text: 'Five apples, one hour, and nothing left by the evening.',
    image_url: picture(7, 1200, 630),
    ...patch,
  }),
};

interface PictureShape {
  width?: number;
  height?: number;
  seed?: number;
}

/** What a picker hands over, by default a photo. */
export function makePickedFile(patch: Partial<PickedFile> = {}): PickedFile {
  const isPhoto = !patch.type || patch.type.startsWith('image/');
  const size = isPhoto ? { width: 1200, height: 900 } : {};
  return { uri: picture(2), name: 'photo.jpg', type: 'image/jpeg', size: 840_000, ...size, ...patch };
}

export function makeLocalAttachment(
  state: UploadState = 'pending',
  file?: Partial<PickedFile>,
): LocalAttachment {
  return withUploadState(toLocalAttachment(makePickedFile(file)), state);
}
