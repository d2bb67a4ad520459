// Tracks whether the user navigates by keyboard. Only then does the style sheet (`global.css`) draw a
// ring around the focused control. Phones have no `document`.
if (typeof document !== 'undefined') {
  const { dataset } = document.documentElement;
  document.addEventListener('keydown', () => (dataset.usesKeyboard = ''), true);
  document.addEventListener('pointerdown', () => delete dataset.usesKeyboard, true);
}
