/*
 * Shows how message text is formatted: emphasis, links, mentions, quotes, lists, code and tables,
 * as well as text whose special characters are meant literally.
 */
import { people } from '../../clients/chat/testing';
import { MessageStates, type Row } from '../MessageStates';

const { anna, rose } = people;

/**
 * The mention of Rose takes her name from `people`, so the text and `mentioned_users` agree. Pat's
 * name has a space and an apostrophe, so a mention cannot be found by stopping at the first word.
 * In the first table Ben's row has one cell of three, and the second table goes without outer
 * bars.
 */
const STATES: Record<string, Row[]> = {
  Emphasis: [
    { text: '**Bold**, _slanted_, __underlined__, ~~struck~~ and the code `4711` for the door' },
    { text: '# Sunday\nLunch at one.\n\n### Afterwards\nA walk, with the `blue` key', user: anna },
  ],
  'As typed': [{ text: '¯\\_(ツ)_/¯ 2*3*4 -_- #1 <3 file_name_here' }],
  'Links and mentions': [
    { text: 'See example.com/apple_pie or [the menu](https://example.com), or write to rose@example.com' },
    {
      mentioned_channel: true,
      mentioned_users: [rose, { id: 'pat', name: "Pat O'Neil" }],
      text: `@channel @${rose.name} and @Pat O'Neil are coming: example.com`,
      user: anna,
    },
  ],
  Quote: [{ text: '> Be there by six, and do not forget the candles\nThat is what she said' }],
  Lists: [
    {
      text: '- Milk\n- Flour, the fine kind that Grandma takes for her cake\n - one kilo\n - or two\n- Eggs',
    },
    { text: '3. Stir\n4. Bake', user: anna },
  ],
  'Code and tables, which scroll sideways': [
    { text: '```\nWi-Fi: Berg Family Network Upstairs\n  key: 4711\n```' },
    { text: '```4711```', user: anna },
    {
      text: '| Who | Brings | Comes |\n|-|-|-|\n| Rose | Apple pie with cream | Saturday |\n| Ben |\n| Zoe | Salad | Sunday |',
    },
    { text: 'Day | Who\n-|-\nMon | Ben', user: anna },
  ],
  'Cut to two lines': [
    { settings: { messageTextNumberOfLines: 2 }, text: `${'A long story. '.repeat(9)}\n\nThe end` },
  ],
};

export default function MessageText() {
  return <MessageStates states={STATES} />;
}
