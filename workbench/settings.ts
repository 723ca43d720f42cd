/** What the address selects, as in `?page=Buttons&scheme=dark&direction=rtl&colors=kit&bar=hidden`. */
export interface Settings {
  /** A file of `pages/` without its ending; any other name shows the index. */
  page: string;
  scheme: 'light' | 'dark';
  direction: 'ltr' | 'rtl';
  colors: 'vinto' | 'kit';
  bar: 'shown' | 'hidden';
}

export function readSettings(search: string): Settings {
  const parameters = new URLSearchParams(search);
  const either = <Value extends string>(name: keyof Settings, usual: Value, other: Value) =>
    parameters.get(name) === other ? other : usual;
  return {
    page: parameters.get('page') ?? '',
    scheme: either('scheme', 'light', 'dark'),
    direction: either('direction', 'ltr', 'rtl'),
    colors: either('colors', 'vinto', 'kit'),
    bar: either('bar', 'shown', 'hidden'),
  };
}

/** Loads the workbench anew: the layout's direction holds for as long as an app runs. */
export function changeSettings(changes: Partial<Settings>) {
  const parameters = new URLSearchParams(location.search);
  for (const [name, value] of Object.entries(changes)) parameters.set(name, value);
  location.search = parameters.toString();
}
