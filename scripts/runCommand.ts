import { spawn } from 'node:child_process';
import path from 'node:path';

export const PROJECT_ROOT = path.resolve(__dirname, '..');

/**
 * Environment variables for commands. By default, they keep Expo from sending requests to its
 * servers. Set `EXPO_OFFLINE=0` to allow these requests, except telemetry.
 */
export const COMMAND_ENVIRONMENT_VARIABLES = {
  ...process.env,
  EXPO_OFFLINE: process.env.EXPO_OFFLINE ?? '1',
  EXPO_NO_TELEMETRY: '1',
  EXPO_NO_DOTENV: process.env.EXPO_NO_DOTENV ?? '0',
};

export interface Outcome {
  ok: boolean;
  output: string;
}

/** Runs a command in the project's root and collects its output. */
export function runCommand(
  command: string,
  args: string[],
  options: { env?: NodeJS.ProcessEnv; onOutput?: (text: string) => void } = {},
): Promise<Outcome> {
  return new Promise((resolve) => {
    const bin = path.join(PROJECT_ROOT, 'node_modules', '.bin');
    const child = spawn(command, args, {
      cwd: PROJECT_ROOT,
      env: {
        ...(options.env ?? COMMAND_ENVIRONMENT_VARIABLES),
        PATH: `${bin}:${process.env.PATH}`,
      },
      stdio: ['ignore', 'pipe', 'pipe'],
    });
    let output = '';
    const take = (chunk: Buffer) => {
      output += chunk;
      options.onOutput?.(String(chunk));
    };
    child.stdout.on('data', take);
    child.stderr.on('data', take);
    child.on('error', (error) => resolve({ ok: false, output: `${output}${error.message}\n` }));
    child.on('close', (code) => resolve({ ok: code === 0, output }));
  });
}
