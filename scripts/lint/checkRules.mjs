import { RuleTester } from 'eslint';
import ts from 'typescript-eslint';
import { house } from './house.mjs';

const tester = new RuleTester({ languageOptions: { parser: ts.parser } });

tester.run('no-late-steps', house.rules['no-late-steps'], {
  valid: [
    'async function f() { goBackOrToTabs(); await x(); }',
    'async function f() { await x(); if (isHere()) goBackOrToTabs(); }',
    'async function f() { await x(); if (ok && work.isHere()) { a(); router.push("/"); } }',
    'async function f() { if ((await x()) && isHere()) onClose(); }',
    'async function f() { await x(); if (!isHere()) return; onClose(); }',
    'async function f() { await x(); if (gone || !isHere()) { b(); return; } if (a) onClose(); }',
    'async function f() { await x(); later(() => onClose()); }',
  ],
  invalid: [
    'async function f() { await x(); goBackOrToTabs(); }',
    'async function f() { await x(); if (signal.aborted) return; onClose(); }',
    'async function f() { await x(); if (isHere()) a(); goBackOrToTabs(); }',
    'async function f() { await x(); if (isHere()) a(); else onClose(); }',
    'async function f() { await x(); if (isHere() || b) onClose(); }',
    'async function f() { await x(); if (!isHere()) onClose(); }',
    'async function f() { await x(); if (a && !isHere()) return; onClose(); }',
    'async function f() { if (isHere()) { await x(); goBackOrToTabs(); } }',
    'async function f() { if (isHere() && (await x())) onClose(); }',
    'async function f() { await x(); if (!isHere()) return; await y(); onClose(); }',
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
