// The toolkit's own flag is always off in a browser, where the page carries the direction.
export const isRightToLeft = () => document.dir === 'rtl';
