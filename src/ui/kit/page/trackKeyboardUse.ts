// The style sheet draws a ring around the focused control only while the user navigates by
// keyboard.
if (typeof document !== 'undefined') {
  const { dataset } = document.documentElement;
  document.addEventListener('keydown', () => (dataset.usesKeyboard = ''), true);
  document.addEventListener('pointerdown', () => delete dataset.usesKeyboard, true);
}
