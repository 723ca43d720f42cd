import axe from 'axe-core';
import { page } from 'vitest/browser';
import { mount } from '../testing/mount';
import { connectFakeChat } from './fakeChat';
import { loadPage, pageNames } from './pageFiles';
import { readSettings } from './settings';
import { Workbench } from './Workbench';

const NAME_RULES = [
  'aria-command-name',
  'aria-progressbar-name',
  'button-name',
  'nested-interactive',
  'role-img-alt',
];

test.for(pageNames.filter((name) => name.startsWith('Call')))(
  'every state of %s is drawn, and all its controls have a spoken name',
  { timeout: 120_000 },
  async (name, { onTestFinished }) => {
    const errors = vi.spyOn(console, 'error').mockImplementation(() => {});
    const chat = await connectFakeChat();
    onTestFinished(() => chat.client.disconnectUser());
    mount(<Workbench chat={chat} Page={await loadPage(name)} settings={readSettings('')} />);
    const call = page.getByTestId('made-up-call');
    await expect.element(call).toBeVisible();

    const faults = [];
    for (const tab of page.getByRole('tab').all()) {
      await tab.click();
      await expect.element(call).toBeVisible();
      const { violations } = await axe.run(call.element(), { runOnly: NAME_RULES });
      faults.push(...violations.map(({ id }) => `${tab.element().textContent}: ${id}`));
    }
    expect(faults).toEqual([]);
    // One state shows a call that cannot be loaded.
    expect(errors.mock.calls.filter(([text]) => text !== '[ViewerLobby]: Error getting call:')).toEqual([]);
  },
);
