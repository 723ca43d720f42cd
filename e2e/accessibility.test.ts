/*
 * Walks through the app as its users would and, at chosen stops, hands `expectAccessible` the
 * person together with a text or an element of the screen in question. The first suite covers the
 * ways in and a member's pages, the last the chats with their menus and sheets, in both colour
 * schemes. The middle one measures colours instead, with the system's forced colours on. Within a
 * test the steps build on each other: what was opened must be left before the next press can reach
 * the page beneath.
 */
import { expectAccessible } from './harness/accessibility';
import { READY_TO_CALL } from './harness/callProbes';
import { familyChat } from './harness/familyChat';
import { attach, photo } from './harness/files';
import { openInSafari } from './harness/iphone/placeOfPage';
import { setUpJourney } from './harness/journey';
import type { Person } from './harness/Person';

const NOTE = { buffer: Buffer.from('Flour, plums'), mimeType: 'text/plain', name: 'list.txt' };

describe("the app's own screens", () => {
  const vinto = setUpJourney();

  test('the way in has no serious barrier', async () => {
    await vinto.server.admin('Ann');
    const rose = await vinto.person('Rose');
    await expectAccessible(rose, 'Ask to join');
    await rose.askToJoin();
    await expectAccessible(rose, 'Waiting to be admitted');

    const ida = await vinto.person('Ida', { firstRun: openInSafari });
    await expectAccessible(ida, 'Put Vinto on your home screen');

    const otto = await vinto.person('Otto');
    await otto.signInWithCode('wrong');
    await expectAccessible(otto, otto.page.getByRole('alert'));
  });

  test("nor have a member's pages", async () => {
    const ann = await vinto.signIn((await familyChat(vinto.server)).ann);
    for (const [button, shows] of [
      ['People', 'Cleo'],
      ['Settings', 'Blocked people'],
      ['New chat', 'Cleo'],
    ] as const) {
      // Back returns to the list of chats, where the button of the next round stands.
      await ann.press(button);
      await expectAccessible(ann, shows);
      await ann.press('Back');
    }
    await ann.openChat('Family');
    await ann.press('Family. Details');
    await expectAccessible(ann, 'In this group');
    // The question is looked at and left unanswered, so Ann is still in the group when the test
    // ends.
    await ann.press('Leave group');
    await expectAccessible(ann, ann.alert);
  });
});

describe("in a system's high contrast", () => {
  const vinto = setUpJourney();

  /** The colour behind the white icon of a button. */
  const groundOf = ({ page }: Person, name: string) =>
    page.getByRole('button', { name, exact: true }).evaluate((button) => {
      const isClear = (element: Element) => /, 0\)$/.test(getComputedStyle(element).backgroundColor);
      let ground = button;
      // A button without a ground of its own shows what lies behind it, so the search climbs to
      // the nearest ancestor that has one. It ends at the root element, which has no parent
      // element.
      while (isClear(ground) && ground.parentElement) ground = ground.parentElement;
      return getComputedStyle(ground).backgroundColor;
    });

  test('one sees how to send, and how to answer a call', async () => {
    const [ann, ben] = await vinto.family(['Ann', 'Ben'], READY_TO_CALL);
    // With forced colours the browser replaces the page's own backgrounds by those of the system,
    // so a button can lose the ground its icon needs.
    await ben.page.emulateMedia({ forcedColors: 'active' });
    await ann.press('New chat');
    await ann.page.getByRole('checkbox', { name: 'Ben' }).click();
    await ann.press('Start chat');
    await ann.say('Hello');
    await ben.openChat('Ann');
    await ben.textBox.fill('Call me');
    // The icon stays white, so on a white ground nobody would find the button.
    expect(await groundOf(ben, 'Send')).not.toBe('rgb(255, 255, 255)');
    await ann.press('Voice call');
    expect(await groundOf(ben, 'Accept call')).not.toBe('rgb(255, 255, 255)');
    await ben.press('Decline call');
  });
});

describe.each(['light', 'dark'])('in the %s', (scheme) => {
  const vinto = setUpJourney();

  test('the chats, their menus and their sheets have no serious barrier', async () => {
    const family = await familyChat(vinto.server);
    // One message brings a heading, bold words in a list, a quote and a link on screen together.
    // The plain one after it is the message whose menu is opened later.
    await family.benSays('# Menu\n- **plum** cake\n\n> https://example.org');
    await family.benSays('Cake at four');
    const ann = await vinto.signIn(family.ann, { dark: scheme === 'dark' });
    const { page } = ann;
    const dialog = (name: string) => page.getByRole('dialog', { name, exact: true });
    // Waits until the dialog has gone, or the next click could land on it while it is still
    // closing.
    const leave = async (name: string) => {
      await page.keyboard.press('Escape');
      await ann.seesNo(dialog(name));
    };

    await expectAccessible(ann, 'Family');
    await page.getByTestId('channel-preview-title').click({ button: 'right' });
    await expectAccessible(ann, dialog('Actions').getByText(/^Mute/));
    await leave('Actions');

    await ann.openChat('Family');
    await ann.press('Add a photo, video or file');
    await expectAccessible(ann, dialog('Add a photo, video or file'));
    await leave('Add a photo, video or file');
    // Photo and note stay in the box while "@" brings up the members, and go out with "Tea", which
    // is why a gallery is looked for after it.
    await attach(ann, 'Photo or video', [await photo('teal')]);
    await attach(ann, 'File', [NOTE]);
    await ann.textBox.fill('@');
    await expectAccessible(ann, page.getByRole('menuitem', { name: 'Cleo' }));
    await ann.say('Tea');
    await expectAccessible(ann, page.getByTestId('gallery-container'));

    await page.getByText('Cake at four').click({ button: 'right' });
    await expectAccessible(ann, dialog('Message').getByText('Copy Message'));
    await ann.press('More reactions');
    // Takes only buttons that are not pressed, so the click adds a reaction and does not take one
    // back. The index counts from zero: 3 is the fourth.
    const emoji = dialog('More reactions').getByRole('button', { pressed: false }).nth(3);
    await expectAccessible(ann, emoji);
    await emoji.click();
    // Choosing an emoji must close the message's menu as well, or it would cover the reaction that
    // is clicked next.
    await ann.seesNo(dialog('Message'));
    const pill = page.getByTestId(/^reaction-list-item/).last();
    await expectAccessible(ann, pill);
    await pill.click();
    await expectAccessible(ann, dialog('Who reacted').getByTestId('user-reaction'));
  });
});
