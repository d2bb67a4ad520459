// The style sheet draws the ring around the focus only for those who go by keyboard.
if (typeof document !== 'undefined') {
  const { dataset } = document.documentElement;
  document.addEventListener('keydown', () => (dataset.goesByKeys = ''), true);
  document.addEventListener('pointerdown', () => delete dataset.goesByKeys, true);
}
