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
import { setTimeout as delay } from 'node:timers/promises';
import { runProgram } from './runProgram';

const RESULT_TIMEOUT_MS = 30_000;
const RETRY_DELAY_MS = 20;

/**
 * The recognized text. Undefined if the program for speech recognition is missing or was closed.
 */
type RecognizedText = string | undefined;

/**
 * Recognizes English speech with a local program while the user is still speaking. The program
 * keeps running between sentences, because starting the program takes longer than recognizing a
 * sentence.
 */
export class EnglishRecognizer {
  private readonly folder = mkdtempSync(join(tmpdir(), 'ombrin-hearing-'));
  private readonly soundPath = join(this.folder, 'sound.raw');
  /**
   * Before each sound, the speech recognition program reads a file name from this pipe. The name is
   * always "sound", which makes the program read the audio from the pipe at `soundPath`.
   */
  private readonly namePipe: Promise<FileHandle | undefined>;
  private program?: ChildProcess;
  private failure?: Error;
  private previous: Promise<unknown> = Promise.resolve();
  /** The text recognized in the current sound. */
  private text = '';
  /**
   * Returns the recognized text of the current sound to the caller of `recognize`. Each new sound
   * replaces this function.
   */
  private resolveText = (_text?: string): void => {};
  isClosed = false;

  constructor(programName = 'pocketsphinx_batch') {
    this.namePipe = this.start(programName).catch((error: Error) => this.fail(error));
  }

  private async start(programName: string): Promise<FileHandle | undefined> {
    const namePath = join(this.folder, 'names');
    // The program reads named pipes instead of files, so that it can start before the audio is
    // complete.
    await runProgram('mkfifo', ['-m', '600', namePath, this.soundPath]);
    const namePipe = await open(namePath, 'r+');
    const soundOptions = ['-adcin', 'yes', '-cepdir', this.folder, '-cepext', '.raw'];
    const program = spawn(programName, [...soundOptions, '-ctl', namePath, '-hyp', '/dev/null'], {
      stdio: ['ignore', 'ignore', 'pipe'],
    });
    // This event means that the program could not be started, usually because it is not installed.
    program.on('error', () => this.close());
    program.on('close', (code) => {
      this.fail(new Error(`The program ended with ${code}.`));
      void namePipe.close();
    });
    createInterface(program.stderr).on('line', (line) => this.readLog(line));
    this.program = program;
    if (this.isClosed) program.kill();
    return namePipe;
  }

  /**
   * Reads one line of the program's log. For each sound, the log contains the recognized text with
   * a score, such as "hello (sound -1234)", and then a line that begins with "sound done".
   */
  private readLog(line: string): void {
    const [, text] = /^(.*)\(sound -?\d+\)$/.exec(line) ?? [];
    if (text !== undefined) this.text = text.trim();
    if (!line.startsWith('sound done')) return;
    this.resolveText(this.text);
    this.text = '';
  }

  /**
   * Transcribes a stream of 16-bit mono audio at 16 kHz. Queues parallel calls, and rejects if the
   * speech recognition program has crashed.
   */
  recognize(sound: Readable): Promise<RecognizedText> {
    const text = this.previous.then(() => this.recognizeNext(sound));
    this.previous = text.catch(() => {});
    return text;
  }

  private async recognizeNext(sound: Readable): Promise<RecognizedText> {
    const namePipe = await this.namePipe;
    if (!this.isClosed) {
      await namePipe?.write('sound\n').catch((error: Error) => this.fail(error));
    }
    const soundPipe = await this.openSoundPipe();
    const text = soundPipe ? await this.sendSound(sound, soundPipe) : undefined;
    if (this.failure) throw this.failure;
    return text;
  }

  /**
   * Opens the pipe through which the speech recognition receives the sound. Tries again until the
   * recognition program reads from the pipe, because opening fails before that.
   */
  private async openSoundPipe(): Promise<Socket | undefined> {
    while (!this.isClosed) {
      try {
        const fd = openSync(this.soundPath, constants.O_WRONLY | constants.O_NONBLOCK);
        return new Socket({ fd, readable: false, writable: true });
      } catch (error) {
        if ((error as NodeJS.ErrnoException).code !== 'ENXIO') throw error;
        await delay(RETRY_DELAY_MS);
      }
    }
    return undefined;
  }

  private async sendSound(sound: Readable, soundPipe: Socket): Promise<RecognizedText> {
    let timeout: ReturnType<typeof setTimeout> | undefined;
    soundPipe.on('error', () => this.close());
    sound.once('end', () => {
      timeout = setTimeout(() => this.close(), RESULT_TIMEOUT_MS);
    });
    sound.pipe(soundPipe);
    const text = await new Promise<RecognizedText>((resolve) => {
      this.resolveText = resolve;
    });
    clearTimeout(timeout);
    return text;
  }

  /**
   * Closes the recognizer, and makes `recognize` reject with the error. Ignores errors that occur
   * after the recognizer was closed.
   */
  private fail(error: Error): undefined {
    if (!this.isClosed) this.failure = error;
    this.close();
  }

  close(): void {
    if (this.isClosed) return;
    this.isClosed = true;
    this.resolveText();
    this.program?.kill();
    rmSync(this.folder, { recursive: true, force: true });
  }
}
