const ARIA_ROLES_PRESSED_BY_SPACE = new Set(['checkbox', 'option', 'radio', 'switch', 'tab']);

function pressFocusedControl(event: KeyboardEvent) {
  const target = event.target as HTMLElement;
  const role = target.getAttribute('role') ?? '';
  if (event.key !== ' ' || target.tagName === 'INPUT' || !ARIA_ROLES_PRESSED_BY_SPACE.has(role))
    return;
  // By default, the space bar scrolls the page.
  event.preventDefault();
  if (!event.repeat) target.click();
}

// React Native Web lets the space bar press only buttons, so this listener handles all other
// controls.
if (typeof document !== 'undefined') document.addEventListener('keydown', pressFocusedControl);
