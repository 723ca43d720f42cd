/*
 * Holds the preview rules to a table whose rows give a message, its text and its icon. The
 * translator comes from a new instance on which the test does not call `init`, and the expected
 * texts are the English defaults.
 */
import { type MessageAttachment, msToNs } from '../../../clients/chat';
import { Draveli18n } from '../i18n/Draveli18n';
import { getPreviewIconName, getPreviewText, type PreviewedMessage } from './previewRules';

const { t } = new Draveli18n().state.getLatestValue();

const image = { type: 'image' };
const video = { type: 'video' };
const audio = { type: 'audio' };
/**
 * The fraction is dropped: 75.6 becomes 75 whole seconds, which are 1 minute and 15 seconds, so
 * "1:15".
 */
const voice = { custom: { duration: 75.6 }, type: 'voiceRecording' };
const file = { title: 'Recipe.pdf', type: 'file' };
/**
 * Its type alone would make it an image; the scrape address is what turns the icon to "Link".
 */
const link = { og_scrape_url: 'https://home.test', type: 'image' };
const place = { latitude: 0, longitude: 0 };
/**
 * The end counts from the moment the table is built. An hour ahead leaves ample time for the run,
 * and -1 has already passed.
 */
const sharedUntil = (ms: number) => ({ shared_location: { ...place, end_at: msToNs(Date.now() + ms) } });
const holding = (...attachments: MessageAttachment[]) => ({ attachments });

// Text and icon are decided apart, so a row can pair "Hi" with "PollIcon": no poll name is passed
// here, and the text steps in. An unknown type still counts as "1 File" but has no icon.
test.each<[PreviewedMessage, string | undefined, string | undefined]>([
  [{}, '', undefined],
  [{ text: 'Hi' }, 'Hi', undefined],
  [
    { ...holding(image), poll_id: 'p', shared_location: place, type: 'deleted' },
    'Message deleted',
    'CircleBan',
  ],
  [{ poll_id: 'p', text: 'Hi' }, 'Hi', 'PollIcon'],
  [{ shared_location: place, text: 'Hi' }, 'Location', 'MapPin'],
  [sharedUntil(3_600_000), 'Live Location', 'MapPin'],
  [sharedUntil(-1), 'Location', 'MapPin'],
  [{ ...holding({ type: 'giphy' }), text: 'Hi' }, 'Giphy', 'File'],
  [{ ...holding(image, image), text: 'Hi' }, 'Hi', 'PhotoIcon'],
  [{ ...holding(image, link), text: 'Hi' }, 'Hi', 'Link'],
  [holding(image), 'Photo', 'PhotoIcon'],
  [{ ...holding(image), text: ' ' }, 'Photo', 'PhotoIcon'],
  [holding(image, image, image), '3 Photos', 'PhotoIcon'],
  [holding(video), 'Video', 'VideoIcon'],
  [holding(video, video), '2 Videos', 'VideoIcon'],
  [holding(audio), 'Audio', 'Mic'],
  [holding(audio, audio), '2 Audios', 'Mic'],
  [holding(voice), 'Voice message (1:15)', 'Mic'],
  [holding(voice, voice), '2 Voice messages', 'Mic'],
  [holding(file), 'Recipe.pdf', 'File'],
  [holding({ type: 'file' }), undefined, 'File'],
  [holding(image, file), '2 Files', 'File'],
  [holding(voice, audio), '2 Files', 'File'],
  [holding({ type: 'unknown' }), '1 File', undefined],
])('message %# is previewed: %j as %s with %s', (message, text, icon) => {
  expect([getPreviewText(message, t), getPreviewIconName(message)]).toEqual([text, icon]);
});
