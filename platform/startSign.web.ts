/**
 * The sign of `public/index.html` lies over the page until there is something to press: what comes before that are
 * waiting pages, which would flash up one after the other.
 */
export function followStartSign(): () => void {
  const sign = document.getElementById('sign');
  const observer = new MutationObserver(() => {
    if (!document.querySelector('button, [role="button"]')) return;
    observer.disconnect();
    sign?.remove();
  });
  if (sign) observer.observe(document.body, { childList: true, subtree: true });
  return () => observer.disconnect();
}
