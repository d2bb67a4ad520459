/** Milliseconds between progress lines when the output is not a terminal. */
const EVERY = 30_000;

const running = new Map<string, string>();
const isTerminal = process.stdout.isTTY === true;
let lastLine = '';
let lastTime = Date.now();

function show(): void {
  const line = [...running].map(([name, state]) => `${name} ${state}`.trim()).join(', ');
  if (line === lastLine) return;
  if (isTerminal) {
    process.stdout.write(`\r\x1b[K${line.slice(0, (process.stdout.columns || 80) - 1)}`);
  } else {
    if (!line || Date.now() - lastTime < EVERY) return;
    lastTime = Date.now();
    console.log(`… ${line}`);
  }
  lastLine = line;
}

/** Prints a permanent line above the progress line. */
export function say(line: string): void {
  if (isTerminal) process.stdout.write('\r\x1b[K');
  console.log(line);
  lastLine = '';
  show();
}

/** Shows the name and progress of a task until the task has ended. */
export async function underWay<T>(
  name: string,
  work: (tell: (state: string) => void) => Promise<T>,
): Promise<T> {
  const tell = (state: string) => {
    running.set(name, state);
    show();
  };
  tell('');
  // Print a line regularly, even without progress, to show that the task is still running.
  const timer = setInterval(show, EVERY);
  try {
    return await work(tell);
  } finally {
    clearInterval(timer);
    running.delete(name);
    show();
  }
}
