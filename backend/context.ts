import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Database } from 'better-sqlite3';
import type { ChatModel } from './ai/chatJob';
import { openDatabase } from './database/open';
import { createFaults } from './faults/faults';
import type { Fault, Faults } from './faults/faults';
import { createHearing } from './speech/hearing';
import type { Hear } from './speech/hearing';

export interface BackendOptions {
  port?: number;
  /** The address to listen on; 0.0.0.0 lets phones on the local network in. */
  host?: string;
  dataDir?: string;
  /** The built web app, served on the same origin. */
  webDir?: string;
  /** A chat-completions server that answers AI jobs in place of the built-in companion. */
  aiUrl?: string;
  aiKey?: string;
  aiModel?: string;
  /** Hears what users say in calls, in place of the server or program that the settings name. */
  hear?: Hear;
  /** Faults to begin with. */
  faults?: Fault[];
  /** Lets programs on this machine ask for faults and read sign-in codes. */
  testing?: boolean;
  quiet?: boolean;
  /** What happens to a new sign-in code; by default it is printed. */
  printCode?: (address: string, code: string) => void;
  accessTokenSeconds?: number;
  /** Client ids for which Google and Apple may have issued identity tokens. */
  googleClientIds?: string[];
  appleClientIds?: string[];
  now?: () => number;
}

/** What every area of the API works with. */
export interface Context {
  db: Database;
  filesDir: string;
  now: () => number;
  /** How many milliseconds tests have moved the clock ahead. */
  clock: { ahead: number };
  model: ChatModel;
  hear: Hear;
  faults: Faults;
  /** The newest sign-in code of each address; filled only while `testing`. */
  lastCodes: Map<string, string>;
  testing: boolean;
  printCode: (address: string, code: string) => void;
  accessTokenMs: number;
  clientIds: { google: string[]; apple: string[] };
  log: (line: string) => void;
}

export function createContext(options: BackendOptions, model: ChatModel): Context {
  const dataDir = options.dataDir ?? '.data';
  const filesDir = join(dataDir, 'files');
  mkdirSync(filesDir, { recursive: true });
  const log = options.quiet ? () => {} : (line: string) => console.log(line);
  const clock = { ahead: 0 };
  const {
    now = Date.now,
    testing = false,
    printCode = (address, code) => log(`Sign-in code for ${maskAddress(address)}: ${code}`),
  } = options;
  const lastCodes = new Map<string, string>();
  return {
    db: openDatabase(join(dataDir, 'backend.db')),
    filesDir,
    now: () => now() + clock.ahead,
    clock,
    model,
    hear: options.hear ?? createHearing(process.env),
    faults: createFaults(options.faults),
    lastCodes,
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

/** "anna@example.com" becomes "a***@example.com", a phone number keeps its last two digits. */
function maskAddress(address: string): string {
  const at = address.indexOf('@');
  return at > 0 ? `${address[0]}***${address.slice(at)}` : `***${address.slice(-2)}`;
}
