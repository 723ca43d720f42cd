/** Adds a column that fills the window to the page, for React to draw into. */
export function addWindowHost(): HTMLElement {
  const host = document.body.appendChild(document.createElement('div'));
  host.style.cssText = 'display:flex;flex-direction:column;position:fixed;inset:0';
  return host;
}
