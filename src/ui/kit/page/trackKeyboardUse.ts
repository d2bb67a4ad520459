// Tracks whether the user navigates by keyboard. Only then does the style sheet draw a ring around
// the focused control.
if (typeof document !== 'undefined') {
  const { dataset } = document.documentElement;
  document.addEventListener('keydown', () => (dataset.usesKeyboard = ''), true);
  document.addEventListener('pointerdown', () => delete dataset.usesKeyboard, true);
}
