import { spawnSync } from 'node:child_process';
import path from 'node:path';

// ESLint's tester needs modules that Jest cannot load.
test('the lint rules report what they should, and nothing else', () => {
  const { stderr } = spawnSync('node', [path.join(__dirname, 'checkRules.mjs')]);
  expect(String(stderr)).toBe('');
});
