import { format } from 'node:util';

/*
 * Keeps the output of the tests short, so that an unexpected error stands out. Tests declare the
 * errors and warnings that they cause on purpose. All other errors and warnings are printed, and so
 * is `console.log` for debugging. Lines of `logger.log`, which only report progress, are never
 * printed.
 */

/** A string matches all log entries that contain this string. */
type LogPattern = string | RegExp;

declare global {
  /**
   * Hides errors and warnings that the current test causes on purpose. The test fails if an
   * expected error or warning is not logged.
   */
  function expectLogs(...patterns: LogPattern[]): void;
  /**
   * Hides errors and warnings that may or may not be logged. Applies to the current test, or to all
   * tests of the file if called outside of tests.
   */
  function allowLogs(...patterns: LogPattern[]): void;
}

const logsAllowedInFile: LogPattern[] = [
  // Expected, because tests of single components run without translations.
  'useTranslation: You will need to pass in an i18next instance',
  // React logs this warning if a component updates outside `act()`, for example after a response.
  // This is not a problem, because the tests wait for the result.
  'inside a test was not wrapped in act',
];
let logsAllowedInTest: LogPattern[] = [];
let missing = new Set<LogPattern>();
let isInTest = false;

globalThis.allowLogs = (...patterns) => {
  (isInTest ? logsAllowedInTest : logsAllowedInFile).push(...patterns);
};
globalThis.expectLogs = (...patterns) => {
  logsAllowedInTest.push(...patterns);
  patterns.forEach((pattern) => missing.add(pattern));
};

beforeEach(() => {
  isInTest = true;
  logsAllowedInTest = [];
  missing = new Set();
});
afterEach(() => {
  if (missing.size === 0) return;
  throw new Error(`Expected logs are missing: ${[...missing].join(', ')}`);
});

for (const level of ['error', 'warn'] as const) {
  const print = console[level];
  console[level] = (...args) => {
    const text = format(...args);
    const isIncluded = (pattern: LogPattern) =>
      typeof pattern === 'string' ? text.includes(pattern) : pattern.test(text);
    const matches = [...logsAllowedInTest, ...logsAllowedInFile].filter(isIncluded);
    matches.forEach((pattern) => missing.delete(pattern));
    if (matches.length === 0) print(...args);
  };
}

const originalConsoleLog = console.log;
console.log = (...args) => {
  const isProgress = new Error().stack?.includes('core/diagnostics/logger.ts');
  if (!isProgress) originalConsoleLog(...args);
};
