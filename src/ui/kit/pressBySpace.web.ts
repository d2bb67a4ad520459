const PRESSED_BY_SPACE = new Set(['checkbox', 'option', 'radio', 'switch', 'tab']);

function press(event: KeyboardEvent) {
  const target = event.target as HTMLElement;
  const role = target.getAttribute('role') ?? '';
  if (event.key !== ' ' || target.tagName === 'INPUT' || !PRESSED_BY_SPACE.has(role)) return;
  // Or the page would scroll.
  event.preventDefault();
  if (!event.repeat) target.click();
}

// Pressables hear the space bar only where they are buttons.
if (typeof document !== 'undefined') document.addEventListener('keydown', press);
