import { page } from 'vitest/browser';
import { mount } from '../testing/mount';
import { loadPage, pageNames } from './pageFiles';
import { readSettings } from './settings';
import { pretendSystem } from './system';
import { Workbench } from './Workbench';

const LOOKS = [
  { search: 'scheme=light', ground: 'rgb(255, 255, 255)', direction: 'ltr' },
  { search: 'scheme=dark&direction=rtl&colors=kit', ground: 'rgb(0, 0, 0)', direction: 'rtl' },
];

describe.each(LOOKS)('with $search', ({ direction, ground, search }) => {
  test.for(['the index', ...pageNames])('%s opens without an error', async (name, { onTestFinished }) => {
    const errors = vi.spyOn(console, 'error');
    const settings = { ...readSettings(search), page: name };
    const Page = await loadPage(name);
    onTestFinished(pretendSystem(settings));

    mount(<Workbench Page={Page} settings={settings} />);

    await expect.element(page.getByTestId('workbench')).toHaveStyle({ backgroundColor: ground, direction });
    await new Promise(requestAnimationFrame);
    expect(Page !== undefined).toBe(pageNames.includes(name));
    expect(errors.mock.calls).toEqual([]);
  });
});
