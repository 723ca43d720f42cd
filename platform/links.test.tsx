import { openLink } from './links';

test.each([
  'javascript:alert(1)',
  ' javascript:alert(1)//https:',
  'data:text/html,x',
  'intent://x',
  '/api/me',
])('%s is not opened', async (url) => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  await expect(openLink(url)).rejects.toThrow('This link cannot be opened.');
  expect(open).not.toHaveBeenCalled();
});

test('a web address opens beside the app, with no way back into it', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  await openLink('https://example.com/a');
  expect(open).toHaveBeenCalledWith('https://example.com/a', '_blank', 'noopener');
});
