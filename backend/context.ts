import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Database } from 'better-sqlite3';
import type { ChatModel } from './ai/chatJob';
import { openDatabase } from './database/openDatabase';
import { createSimulatedFaultRegistry } from './faults/faults';
import type { SimulatedFault, SimulatedFaultRegistry } from './faults/faults';
import { createSpeechRecognizer } from './speech/speechRecognition';
import type { SpeechRecognizer } from './speech/speechRecognition';

export interface BackendOptions {
  port?: number;
  /** The address to listen on. With 0.0.0.0, phones on the local network can connect. */
  host?: string;
  dataDir?: string;
  /** Folder of the built web app, which is served on the same origin. */
  webDir?: string;
  /**
   * The URL of a server with a chat-completions API, whose AI model writes the replies. By default,
   * the backend writes the replies by simple rules.
   */
  aiUrl?: string;
  aiKey?: string;
  aiModel?: string;
  /** Replaces the speech recognition from the settings, for example in tests. */
  speechRecognition?: SpeechRecognizer;
  /** Faults that are active from the start. */
  faults?: SimulatedFault[];
  /**
   * Whether programs on this machine, such as tests, may simulate faults and read sign-in codes.
   */
  testing?: boolean;
  quiet?: boolean;
  /** Called with each new sign-in code. Prints the code by default. */
  printCode?: (address: string, code: string) => void;
  accessTokenSeconds?: number;
  /**
   * Client ids of this app. Identity tokens from Google and Apple must be issued for one of these
   * ids.
   */
  googleClientIds?: string[];
  appleClientIds?: string[];
  now?: () => number;
}

/** The settings and objects that all parts of the backend share. */
export interface BackendContext {
  db: Database;
  filesDir: string;
  now: () => number;
  /** `ahead` is the time by which tests have advanced the clock, in milliseconds. */
  clock: { ahead: number };
  model: ChatModel;
  speechRecognition: SpeechRecognizer;
  faults: SimulatedFaultRegistry;
  /** The newest sign-in code of each address. Only filled if `testing` is on. */
  newestCodes: Map<string, string>;
  testing: boolean;
  printCode: (address: string, code: string) => void;
  accessTokenMs: number;
  clientIds: { google: string[]; apple: string[] };
  log: (line: string) => void;
}

export function createBackendContext(options: BackendOptions, model: ChatModel): BackendContext {
  const dataDir = options.dataDir ?? '.data';
  const filesDir = join(dataDir, 'files');
  mkdirSync(filesDir, { recursive: true });
  const log = options.quiet ? () => {} : (line: string) => console.log(line);
  const clock = { ahead: 0 };
  const {
    now = Date.now,
    testing = false,
    printCode = (address, code) =>
      log(`Sign-in code for ${maskEmailOrPhoneNumber(address)}: ${code}`),
  } = options;
  const lastCodes = new Map<string, string>();
  return {
    db: openDatabase(join(dataDir, 'backend.db')),
    filesDir,
    now: () => now() + clock.ahead,
    clock,
    model,
    speechRecognition: options.speechRecognition ?? createSpeechRecognizer(process.env),
    faults: createSimulatedFaultRegistry(options.faults),
    newestCodes: lastCodes,
    testing,
    printCode: (address, code) => {
      if (testing) lastCodes.set(address, code);
      printCode(address, code);
    },
    accessTokenMs: (options.accessTokenSeconds ?? 3600) * 1000,
    clientIds: { google: options.googleClientIds ?? [], apple: options.appleClientIds ?? [] },
    log,
  };
}

/**
 * Hides most of an address: "anna@example.com" becomes "a***@example.com". Phone numbers keep only
 * the last two digits.
 */
function maskEmailOrPhoneNumber(address: string): string {
  const atIndex = address.indexOf('@');
  return atIndex > 0 ? `${address[0]}***${address.slice(atIndex)}` : `***${address.slice(-2)}`;
}
