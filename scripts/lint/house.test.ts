import { spawnSync } from 'node:child_process';
import path from 'node:path';

// ESLint's `RuleTester` needs modules that Jest cannot load, so run it in a separate process.
test('the lint rules report exactly the expected code, and name only existing functions', () => {
  const { stderr } = spawnSync('node', [path.join(__dirname, 'checkRules.mjs')]);
  expect(String(stderr)).toBe('');
});
