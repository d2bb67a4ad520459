/** Milliseconds between progress lines when the output is not a terminal. */
const PRINT_INTERVAL_MS = 30_000;

const runningTasks = new Map<string, string>();
const isTerminal = process.stdout.isTTY === true;
let lastPrintedLine = '';
let lastPrintTime = Date.now();

function printProgress(): void {
  const line = [...runningTasks].map(([name, state]) => `${name} ${state}`.trim()).join(', ');
  if (line === lastPrintedLine) return;
  if (isTerminal) {
    process.stdout.write(`\r\x1b[K${line.slice(0, (process.stdout.columns || 80) - 1)}`);
  } else {
    if (!line || Date.now() - lastPrintTime < PRINT_INTERVAL_MS) return;
    lastPrintTime = Date.now();
    console.log(`… ${line}`);
  }
  lastPrintedLine = line;
}

/** Prints a permanent line above the progress line. */
export function printLine(line: string): void {
  if (isTerminal) process.stdout.write('\r\x1b[K');
  console.log(line);
  lastPrintedLine = '';
  printProgress();
}

/** Runs a task and returns its result. Shows the task's name and progress while it is running. */
export async function runWithProgress<T>(
  name: string,
  work: (setState: (state: string) => void) => Promise<T>,
): Promise<T> {
  const setState = (state: string) => {
    runningTasks.set(name, state);
    printProgress();
  };
  setState('');
  // Print a line regularly, even without progress, to show that the task is still running.
  const timer = setInterval(printProgress, PRINT_INTERVAL_MS);
  try {
    return await work(setState);
  } finally {
    clearInterval(timer);
    runningTasks.delete(name);
    printProgress();
  }
}
