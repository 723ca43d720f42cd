import { expectAccessible } from './harness/accessibility';
import { familyChat } from './harness/familyChat';
import { attach, photo } from './harness/files';
import { setUpJourney } from './harness/journey';

const NOTE = { buffer: Buffer.from('Flour, plums'), mimeType: 'text/plain', name: 'list.txt' };

describe("the app's own screens", () => {
  const vinto = setUpJourney();

  test('the way in has no serious barrier', async () => {
    await vinto.server.admin('Ann');
    const rose = await vinto.person('Rose');
    await expectAccessible(rose, 'Ask to join');
    await rose.askToJoin();
    await expectAccessible(rose, 'Waiting to be admitted');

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
      await ann.press(button);
      await expectAccessible(ann, shows);
      await ann.press('Back');
    }
    await ann.openChat('Family');
    await ann.press('Family. Details');
    await expectAccessible(ann, 'In this group');
    await ann.press('Leave group');
    await expectAccessible(ann, ann.alert);
  });
});

describe.each(['light', 'dark'])('in the %s', (scheme) => {
  const vinto = setUpJourney();

  test('the chats, their menus and their sheets have no serious barrier', async () => {
    const family = await familyChat(vinto.server);
    await family.benSays('# Menu\n- **plum** cake\n\n> https://example.org');
    await family.benSays('Cake at four');
    const ann = await vinto.signIn(family.ann, { dark: scheme === 'dark' });
    const { page } = ann;
    const dialog = (name: string) => page.getByRole('dialog', { name, exact: true });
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
    await attach(ann, 'Photo or video', [await photo('teal')]);
    await attach(ann, 'File', [NOTE]);
    await ann.textBox.fill('@');
    await expectAccessible(ann, page.getByRole('menuitem', { name: 'Cleo' }));
    await ann.say('Tea');
    await expectAccessible(ann, page.getByTestId('gallery-container'));

    await page.getByText('Cake at four').click({ button: 'right' });
    await expectAccessible(ann, dialog('Message').getByText('Copy Message'));
    await ann.press('More reactions');
    const emoji = dialog('More reactions').getByRole('button', { pressed: false }).nth(3);
    await expectAccessible(ann, emoji);
    await emoji.click();
    await ann.seesNo(dialog('Message'));
    const pill = page.getByTestId(/^reaction-list-item/).last();
    await expectAccessible(ann, pill);
    await pill.click();
    await expectAccessible(ann, dialog('Who reacted').getByTestId('user-reaction'));
  });
});
