/** What every test of the app finds ready. */
if (typeof window !== 'undefined' && typeof localStorage === 'undefined') {
  throw new Error('The tests need a key-value store');
}
