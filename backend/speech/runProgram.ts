import { execFile } from 'node:child_process';

const PROGRAM_TIMEOUT_MS = 30_000;
const MAX_OUTPUT_BYTES = 64 * 1024 * 1024;

/** Runs a program and resolves to its output, or to undefined if it is not installed. */
export function runProgram(
  name: string,
  options: string[],
  input = '',
): Promise<Buffer | undefined> {
  return new Promise((resolve, reject) => {
    const program = execFile(
      name,
      options,
      { encoding: 'buffer', timeout: PROGRAM_TIMEOUT_MS, maxBuffer: MAX_OUTPUT_BYTES },
      (error, output) => {
        if (!error) resolve(output);
        else if (error.code === 'ENOENT') resolve(undefined);
        else reject(error);
      },
    );
    // Ignore this error, because some programs exit before they have read all input.
    program.stdin?.on('error', () => {});
    program.stdin?.end(input);
  });
}
