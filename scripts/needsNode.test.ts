import { spawnSync } from 'node:child_process';
import path from 'node:path';

test.each([
  ['16.20.2', 'Ombrin needs Node 20. This is Node 16.20.2.\n'],
  ['20.0.0', ''],
])('Node %s prints "%s"', (version, words) => {
  const pretend = `Object.defineProperty(process, 'versions', { value: { node: '${version}' } })`;
  const script = JSON.stringify(path.join(__dirname, 'needsNode.js'));
  const { stderr, status } = spawnSync('node', ['-e', `${pretend}; require(${script})`]);
  expect(String(stderr)).toBe(words);
  expect(status).toBe(words ? 1 : 0);
});
