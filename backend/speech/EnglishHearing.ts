import { spawn } from 'node:child_process';
import type { ChildProcess } from 'node:child_process';
import { constants, mkdtempSync, openSync, rmSync } from 'node:fs';
import { open } from 'node:fs/promises';
import type { FileHandle } from 'node:fs/promises';
import { Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import type { Readable } from 'node:stream';
import { setTimeout as sleep } from 'node:timers/promises';
import { runProgram } from './runProgram';

const longestAnswerMs = 30_000;
const lookEveryMs = 20;

type Words = string | undefined;

/**
 * Hears English with a program of this machine, while it is still being spoken. The program stays
 * at work for the next words: it takes longer to get ready than to hear a sentence.
 */
export class EnglishHearing {
  private readonly folder = mkdtempSync(join(tmpdir(), 'ombrin-hearing-'));
  /** Takes the name of the sound whenever there is one to hear. */
  private readonly tasks: Promise<FileHandle | undefined>;
  private readonly soundPath = join(this.folder, 'sound.raw');
  private program?: ChildProcess;
  private failure?: Error;
  private last: Promise<unknown> = Promise.resolve();
  private words = '';
  private finish = (_words?: string): void => {};
  isOver = false;

  constructor(name = 'pocketsphinx_batch') {
    this.tasks = this.start(name).catch((error: Error) => this.fail(error));
  }

  private async start(name: string): Promise<FileHandle | undefined> {
    const names = join(this.folder, 'names');
    // The program takes a pipe for a list, and for a sound that is not over yet.
    await runProgram('mkfifo', ['-m', '600', names, this.soundPath]);
    const tasks = await open(names, 'r+');
    const sounds = ['-adcin', 'yes', '-cepdir', this.folder, '-cepext', '.raw'];
    const program = spawn(name, [...sounds, '-ctl', names, '-hyp', '/dev/null'], {
      stdio: ['ignore', 'ignore', 'pipe'],
    });
    // It is missing.
    program.on('error', () => this.close());
    program.on('close', (code) => {
      this.fail(new Error(`The program ended with ${code}.`));
      void tasks.close();
    });
    createInterface(program.stderr).on('line', (line) => this.read(line));
    this.program = program;
    if (this.isOver) program.kill();
    return tasks;
  }

  /** The program's log has the words, with the sound's name and a score, and then its end. */
  private read(line: string): void {
    const [, words] = /^(.*)\(sound -?\d+\)$/.exec(line) ?? [];
    if (words !== undefined) this.words = words.trim();
    if (!line.startsWith('sound done')) return;
    this.finish(this.words);
    this.words = '';
  }

  /**
   * Gives the words of a sound that may still be coming in: one channel of 16-bit samples, 16,000 a
   * second. Nothing comes where the program is missing, or was closed.
   */
  hear(sound: Readable): Promise<Words> {
    const words = this.last.then(() => this.hearNext(sound));
    this.last = words.catch(() => {});
    return words;
  }

  private async hearNext(sound: Readable): Promise<Words> {
    const tasks = await this.tasks;
    if (!this.isOver) await tasks?.write('sound\n').catch((error: Error) => this.fail(error));
    const pipe = await this.openPipe();
    const words = pipe && (await this.pour(sound, pipe));
    if (this.failure) throw this.failure;
    return words;
  }

  /** Nobody can write into the pipe before the program reads it. */
  private async openPipe(): Promise<Socket | undefined> {
    while (!this.isOver) {
      try {
        const fd = openSync(this.soundPath, constants.O_WRONLY | constants.O_NONBLOCK);
        return new Socket({ fd, readable: false, writable: true });
      } catch (error) {
        if ((error as NodeJS.ErrnoException).code !== 'ENXIO') throw error;
        await sleep(lookEveryMs);
      }
    }
    return undefined;
  }

  private async pour(sound: Readable, pipe: Socket): Promise<Words> {
    let patience: ReturnType<typeof setTimeout> | undefined;
    pipe.on('error', () => this.close());
    sound.once('end', () => (patience = setTimeout(() => this.close(), longestAnswerMs)));
    sound.pipe(pipe);
    const words = await new Promise<Words>((resolve) => (this.finish = resolve));
    clearTimeout(patience);
    return words;
  }

  private fail(error: Error): undefined {
    if (!this.isOver) this.failure = error;
    this.close();
  }

  close(): void {
    if (this.isOver) return;
    this.isOver = true;
    this.finish();
    this.program?.kill();
    rmSync(this.folder, { recursive: true, force: true });
  }
}
