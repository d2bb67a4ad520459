/** Elsewhere than on a terminal, one line now and then is enough. */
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

/** Says a line that stays, above the one that moves. */
export function say(line: string): void {
  if (isTerminal) process.stdout.write('\r\x1b[K');
  console.log(line);
  lastLine = '';
  show();
}

/** Tells calmly that something is under way, and how far it is, until it has ended. */
export async function underWay<T>(
  name: string,
  work: (tell: (state: string) => void) => Promise<T>,
): Promise<T> {
  const tell = (state: string) => {
    running.set(name, state);
    show();
  };
  tell('');
  // Also what has nothing new to tell is still there.
  const timer = setInterval(show, EVERY);
  try {
    return await work(tell);
  } finally {
    clearInterval(timer);
    running.delete(name);
    show();
  }
}
