import assert from 'node:assert/strict';
import fs from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import { RuleTester } from 'eslint';
import ts from 'typescript-eslint';
import config from '../../eslint.config.mjs';
import { house, NAVIGATION_FUNCTIONS, TASK_CHECK } from './house.mjs';

const tester = new RuleTester({ languageOptions: { parser: ts.parser } });

tester.run('no-late-steps', house.rules['no-late-steps'], {
  valid: [
    'async function f() { goBackOrToTabs(); await x(); }',
    'async function f() { await x(); if (isStillCurrent()) goBackOrToTabs(); }',
    'async function f() { await x(); if (ok && work.isStillCurrent()) { a(); router.push("/"); } }',
    'async function f() { if ((await x()) && isStillCurrent()) onClose(); }',
    'async function f() { await x(); if (!isStillCurrent()) return; onClose(); }',
    'async function f() { await x(); if (gone || !isStillCurrent()) { b(); return; } if (a) onClose(); }',
    'async function f() { await x(); later(() => onClose()); }',
  ],
  invalid: [
    'async function f() { await x(); goBackOrToTabs(); }',
    'async function f() { await x(); if (signal.aborted) return; onClose(); }',
    'async function f() { await x(); if (isStillCurrent()) a(); goBackOrToTabs(); }',
    'async function f() { await x(); if (isStillCurrent()) a(); else onClose(); }',
    'async function f() { await x(); if (isStillCurrent() || b) onClose(); }',
    'async function f() { await x(); if (!isStillCurrent()) onClose(); }',
    'async function f() { await x(); if (a && !isStillCurrent()) return; onClose(); }',
    'async function f() { if (isStillCurrent()) { await x(); goBackOrToTabs(); } }',
    'async function f() { if (isStillCurrent() && (await x())) onClose(); }',
    'async function f() { await x(); if (!isStillCurrent()) return; await y(); onClose(); }',
  ].map((code) => ({ code, errors: 1 })),
});

tester.run('no-late-signals', house.rules['no-late-signals'], {
  valid: [
    'async function f() { const signal = getSessionSignal(); await x(); }',
    'async function f() { await x(); g(() => getSessionSignal()); }',
  ],
  invalid: [
    'async function f() { await x(); const signal = getSessionSignal(); }',
    'async function f() { await x(getChatSignal(id)); y(getChatSignal(id)); }',
  ].map((code) => ({ code, errors: 1 })),
});

// Check that the functions that the rules name still exist. A renamed function would escape the
// rules without any warning.
const source = fileURLToPath(new URL('../../src', import.meta.url));
const knownNames = new Set(
  fs
    .readdirSync(source, { recursive: true })
    .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
    .flatMap(
      (file) => fs.readFileSync(path.join(source, file), 'utf8').match(/[A-Za-z]\w+/g) ?? [],
    ),
);
const restrictions = config.flatMap(({ rules }) => rules?.['no-restricted-syntax']?.slice(1) ?? []);
const recommended = restrictions.flatMap(({ message }) =>
  Array.from(message.matchAll(/[Uu]se "(\w+)/g), ([, name]) => name),
);
assert(recommended.length > 5);
const unknown = [...NAVIGATION_FUNCTIONS, TASK_CHECK, ...recommended].filter(
  (name) => !knownNames.has(name),
);
assert.deepEqual(unknown, [], 'Functions that the lint rules name, but that do not exist');
