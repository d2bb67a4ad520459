import { spawn } from 'node:child_process';
import type { ChildProcess } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { open, rm, writeFile } from 'node:fs/promises';
import type { FileHandle } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { runProgram } from './runProgram';

const longestAnswerMs = 30_000;

/**
 * Hears English with a program of this machine, one recording at a time. The program stays at work
 * for the next one: it takes longer to get ready than to hear a sentence.
 */
export class EnglishHearing {
  /** The program hears better when it is given a whole sentence, and that it takes from files. */
  private readonly folder = mkdtempSync(join(tmpdir(), 'ombrin-hearing-'));
  private readonly tasks = this.start();
  private program?: ChildProcess;
  private failure?: Error;
  private count = 0;
  private words = '';
  private finish = (_words?: string): void => {};
  isOver = false;

  constructor(private readonly name = 'pocketsphinx_batch') {}

  /** Gives what takes the names of the recordings, a line for each. */
  private async start(): Promise<FileHandle | undefined> {
    const names = join(this.folder, 'names');
    // The program ends with its list, and a pipe has no end until it is closed.
    await runProgram('mkfifo', ['-m', '600', names]);
    if (this.isOver) return undefined;
    const tasks = await open(names, 'r+');
    const sounds = ['-adcin', 'yes', '-adchdr', '44', '-cepdir', this.folder, '-cepext', '.wav'];
    const program = spawn(this.name, [...sounds, '-ctl', names, '-hyp', '/dev/null'], {
      stdio: ['ignore', 'ignore', 'pipe'],
    });
    // It is missing.
    program.on('error', () => this.close());
    program.on('close', (code) => {
      if (!this.isOver) this.failure = new Error(`The program ended with ${code}.`);
      this.close();
      void tasks.close();
    });
    createInterface(program.stderr).on('line', (line) => this.read(line));
    this.program = program;
    if (this.isOver) program.kill();
    return tasks;
  }

  /** The program's log has the words, with the recording's name and a score, and then its end. */
  private read(line: string): void {
    const name = String(this.count);
    const [, words, heard] = /^(.*)\((\d+) -?\d+\)$/.exec(line) ?? [];
    if (heard === name) this.words = words!.trim();
    if (line.startsWith(`${name} done`)) this.finish(this.words);
  }

  /** Gives nothing where the program is missing, or was closed. */
  async hear(wave: Buffer): Promise<string | undefined> {
    let words: string | undefined;
    try {
      const tasks = await this.tasks;
      if (tasks && !this.isOver) words = await this.ask(tasks, wave);
    } catch (error) {
      // Its end took the files away.
      if (!this.isOver) throw error;
    }
    if (this.failure) throw this.failure;
    return words;
  }

  private async ask(tasks: FileHandle, wave: Buffer): Promise<string | undefined> {
    this.count += 1;
    this.words = '';
    const file = join(this.folder, `${this.count}.wav`);
    await writeFile(file, wave, { mode: 0o600 });
    if (this.isOver) return undefined;
    const patience = setTimeout(() => this.close(), longestAnswerMs);
    const words = await new Promise<string | undefined>((resolve) => {
      this.finish = resolve;
      tasks.write(`${this.count}\n`).catch(() => this.close());
    });
    clearTimeout(patience);
    await rm(file, { force: true });
    return words;
  }

  close(): void {
    if (this.isOver) return;
    this.isOver = true;
    this.finish();
    this.program?.kill();
    rmSync(this.folder, { recursive: true, force: true });
  }
}
