import { execFile } from 'node:child_process';

const longestRunMs = 30_000;
const largestAnswer = 64 * 1024 * 1024;

/** What a program answers to its input; nothing where it is not installed. */
export function runProgram(
  name: string,
  options: string[],
  input = '',
): Promise<Buffer | undefined> {
  return new Promise((resolve, reject) => {
    const program = execFile(
      name,
      options,
      { encoding: 'buffer', timeout: longestRunMs, maxBuffer: largestAnswer },
      (error, answer) => {
        if (!error) resolve(answer);
        else if (error.code === 'ENOENT') resolve(undefined);
        else reject(error);
      },
    );
    // Some end before they have read everything.
    program.stdin?.on('error', () => {});
    program.stdin?.end(input);
  });
}
