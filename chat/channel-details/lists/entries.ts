/*
 * Turns messages into flat lists of their attachments, for the media grid and for the list of
 * files. Both go through entriesOf with their own filter, and each entry keeps its message beside
 * the attachment, so that rows can still reach the date and the id. Files are further grouped
 * under date titles, and openFile is the way out to a browser for an address.
 */
import { useMemo } from 'react';
import {
  isAudioAttachment,
  isFileAttachment,
  isImageAttachment,
  isScrapedContent,
  isVideoAttachment,
  type Message,
  type MessageAttachment,
} from '../../../clients/chat';
import { getUrlOfImageAttachment } from '../../attachments/media/getUrlOfImageAttachment';
import { getDateString } from '../../root/i18n/dates';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { openUrlSafely } from '../../root/openUrlSafely';
import { useRedrawEachDay } from '../../root/view-hooks/useRedrawEachDay';

export interface AttachmentListEntry {
  attachment: MessageAttachment;
  message: Message;
}

export interface FileAttachmentListSection {
  data: AttachmentListEntry[];
  title: string;
}

/**
 * Scraped content is what a link preview is made from, so it isn't listed as a file even if it
 * passes one of the other checks.
 */
const isFile = (one: MessageAttachment) =>
  (isFileAttachment(one) || isAudioAttachment(one)) && !isScrapedContent(one);

/**
 * An image or video without a url is dropped here, as its tile would have nothing to show or open.
 */
const isMedia = (one: MessageAttachment) =>
  (isImageAttachment(one) || isVideoAttachment(one)) && Boolean(getUrlOfImageAttachment(one));

/**
 * Keeps the order of the messages and of the attachments within each one. A message with two
 * photos gives two entries that share the same message object; one without attachments gives none.
 */
const entriesOf = (messages: Message[] = [], isKept: typeof isFile): AttachmentListEntry[] =>
  messages.flatMap((message) =>
    (message.attachments ?? []).filter(isKept).map((attachment) => ({ attachment, message })),
  );

/**
 * The message id alone would repeat when a message has several attachments. Two photos of message
 * "m1" at the top of the list get "m1-0" and "m1-1".
 */
export const keyOfEntry = ({ message }: AttachmentListEntry, index: number) => `${message.id}-${index}`;

export const useMediaList = (messages?: Message[]) => useMemo(() => entriesOf(messages, isMedia), [messages]);

/** Neighbours with the same date text share a section. */
export function useFileAttachmentListSections(messages?: Message[]) {
  const { t, tDateTimeParser } = useTranslationContext();
  // Read just to be a dependency of the memo below, so that titles are worked out again when the
  // day changes even though the messages are the same.
  const today = useRedrawEachDay();
  // biome-ignore lint/correctness/useExhaustiveDependencies: "Today" is another day's title tomorrow
  return useMemo(() => {
    const format = { t, tDateTimeParser, timestampTranslationKey: 'timestamp.FileAttachmentListSection' };
    const sections: FileAttachmentListSection[] = [];
    for (const entry of entriesOf(messages, isFile)) {
      const title = getDateString({ ...format, messageCreatedAt: entry.message.created_at }) ?? '';
      const last = sections.at(-1);
      // Compares with the last section alone, so the input has to be in date order for a title to
      // appear once. Titles A, A, B, A give three sections, with 2, 1 and 1 entries. Entries
      // without a date text share the title '' in the same way.
      if (last?.title === title) last.data.push(entry);
      else sections.push({ data: [entry], title });
    }
    return sections;
  }, [messages, t, tDateTimeParser, today]);
}

/** A file lies on the web. Any other scheme would let its sender dial a number or start an app. */
export function openFile(address = '') {
  // The scheme is matched in any letter case. An address without a colon has no scheme and passes
  // too, while "tel:123" matches neither test and nothing happens.
  if (/^https?:\/\//i.test(address) || !address.includes(':')) void openUrlSafely(address);
}
