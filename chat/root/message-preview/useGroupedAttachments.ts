/*
 * Sorts attachments into groups by kind and offers the same lookup for a single attachment. The
 * table of checks drives both, and the type of the kinds is derived from it.
 */
import { useMemo } from 'react';
import {
  isAudioAttachment,
  isFileAttachment,
  isGiphyAttachment,
  isImageAttachment,
  isVideoAttachment,
  isVoiceRecordingAttachment,
  type MessageAttachment,
} from '../../../clients/chat';

/**
 * The first check that accepts an attachment wins, so the order matters wherever two checks could
 * accept the same one. A new row widens AttachmentKind, and the compiler then asks for its group
 * below.
 */
const KINDS = [
  ['giphys', isGiphyAttachment],
  ['voiceRecordings', isVoiceRecordingAttachment],
  ['audios', isAudioAttachment],
  ['images', isImageAttachment],
  ['videos', isVideoAttachment],
  ['files', isFileAttachment],
] as const;

export type AttachmentKind = (typeof KINDS)[number][0];
export type GroupedAttachments = Record<AttachmentKind, MessageAttachment[]>;

/** Nothing for a link preview and for types that the kit does not know. */
export const kindOf = (attachment: MessageAttachment): AttachmentKind | undefined =>
  KINDS.find(([, isOfKind]) => isOfKind(attachment))?.[0];

function groupAttachments(attachments: MessageAttachment[] = []) {
  const groups: GroupedAttachments = {
    audios: [],
    files: [],
    giphys: [],
    images: [],
    videos: [],
    voiceRecordings: [],
  };
  for (const attachment of attachments) {
    const kind = kindOf(attachment);
    if (kind) groups[kind].push(attachment);
  }
  return groups;
}

/**
 * The memo goes by the identity of the array: one that is changed in place keeps its old groups.
 */
export const useGroupedAttachments = (attachments?: MessageAttachment[]): GroupedAttachments =>
  useMemo(() => groupAttachments(attachments), [attachments]);
