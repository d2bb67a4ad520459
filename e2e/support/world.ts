import assert from 'node:assert/strict';
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import {
  type Browser,
  type BrowserContext,
  chromium,
  type Locator,
  type Page,
} from 'playwright-core';
import { type BackendOptions, type SimulatedFault, startBackend } from '../../backend';
import { webAppBuildDir } from '../../scripts/buildWeb';
import { findOrInstallChromium as findChromium } from '../../scripts/findOrInstallChromium';

/** Timeout for elements to appear, in milliseconds. Long enough for a busy machine. */
const ELEMENT_TIMEOUT_MS = 90_000;

export async function prepareBrowserContext(context: BrowserContext): Promise<void> {
  context.setDefaultTimeout(ELEMENT_TIMEOUT_MS);
  // Mark the guide for new users as seen. Otherwise, the guide would cover the first chat.
  await context.addInitScript(() => {
    try {
      localStorage.setItem('copilot_has_shown', '{"editContact":true}');
    } catch {
      // Ignore the error: Firefox also runs this script in blank pages, which have no storage.
    }
  });
}

/**
 * Returns the text of a chat row, without the initial that is shown until the avatar has loaded.
 */
export const readMessageRowText = async (row: Locator): Promise<string> =>
  (await row.innerText()).replace(/^\S\n/, '');

/** The backend and the browsers that a test file uses. */
export class TestBackendAndBrowser {
  /** Uncaught errors in the pages. The tests fail if there are any. */
  readonly pageErrors: string[] = [];

  private constructor(
    readonly url: string,
    private readonly codes: Map<string, string>,
    private readonly browser: Browser,
    private readonly stopBackend: () => Promise<void>,
  ) {}

  /**
   * Starts the backend and a browser. `flags` are passed to Chromium, for example to use a file as
   * the microphone input.
   */
  static async open(
    options: BackendOptions = {},
    flags: string[] = [],
    openBrowser = () => chromium.launch({ executablePath: findChromium(), args: flags }),
  ): Promise<TestBackendAndBrowser> {
    const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'ombrin-journey-'));
    const codes = new Map<string, string>();
    const backend = await startBackend({
      port: 0,
      dataDir,
      webDir: webAppBuildDir,
      quiet: true,
      testing: true,
      printCode: (address, code) => codes.set(address, code),
      ...options,
    });
    const browser = await openBrowser();
    return new TestBackendAndBrowser(backend.url, codes, browser, async () => {
      await backend.close();
      fs.rmSync(dataDir, { recursive: true, force: true });
    });
  }

  /** Closes the browser and the backend. Rejects if there were uncaught errors in a page. */
  async close(): Promise<void> {
    await this.browser.close();
    await this.stopBackend();
    assert.deepEqual(this.pageErrors, []);
  }

  /**
   * Opens a new browser context without stored data. `address` is the URL from which the browser
   * loads the app, by default the backend's.
   */
  async phone(address = this.url): Promise<SimulatedPhoneInBrowser> {
    const context = await this.browser.newContext({
      viewport: { width: 390, height: 844 },
      locale: 'en-US',
      hasTouch: true,
    });
    await prepareBrowserContext(context);
    return new SimulatedPhoneInBrowser(this, context, await context.newPage(), address);
  }

  getSignInCode(address: string): string {
    const code = this.codes.get(address);
    assert(code, `No sign-in code was printed for ${address}`);
    return code;
  }

  /** Makes the next requests to a path fail. */
  async addFault(fault: SimulatedFault): Promise<void> {
    const answer = await fetch(`${this.url}/testing/faults`, {
      method: 'POST',
      body: JSON.stringify(fault),
    });
    assert(answer.ok, `Adding a fault failed with status ${answer.status}`);
  }

  async clearFaults(): Promise<void> {
    await fetch(`${this.url}/testing/faults`, { method: 'DELETE' });
  }
}

/** A browser page that simulates a user's phone, with methods for what users do and see. */
export class SimulatedPhoneInBrowser {
  constructor(
    private readonly world: TestBackendAndBrowser,
    readonly context: BrowserContext,
    readonly page: Page,
    private readonly address = world.url,
  ) {
    page.on('pageerror', (error) => world.pageErrors.push(error.stack ?? error.message));
  }

  async requestSignInCode(address: string): Promise<void> {
    await this.page.goto(this.address);
    await this.page.getByLabel('E-mail').fill(address);
    await this.press('Get a code');
    await this.page.getByLabel('Code', { exact: true }).waitFor();
  }

  async signIn(address: string): Promise<void> {
    await this.requestSignInCode(address);
    await this.page.getByLabel('Code', { exact: true }).fill(this.world.getSignInCode(address));
    const messages = this.page.getByRole('tab', { name: 'Messages' });
    const nickname = this.page.getByLabel('Nickname', { exact: true });
    await messages.or(nickname).first().waitFor();
    if (!(await nickname.isVisible())) return;
    await this.completeRegistration();
    await messages.click();
  }

  /** Answers the questions that the app asks new users. */
  private async completeRegistration(): Promise<void> {
    await this.page.getByLabel('Nickname', { exact: true }).fill('Robin');
    await this.press('Next');
    await this.page.getByRole('radio', { name: 'Female' }).click();
    await this.press('Next');
    await this.page.getByRole('radio', { name: 'Friend' }).click();
    await this.press('Done');
  }

  openMeTab(): Promise<void> {
    return this.page.getByRole('tab', { name: 'Me', exact: true }).click();
  }

  async signOut(): Promise<void> {
    await this.openMeTab();
    await this.press('More');
    await this.press('Sign out');
    await this.page.getByRole('button', { name: 'Sign out', exact: true }).last().click();
    await this.page.getByLabel('E-mail').waitFor();
  }

  press(name: string): Promise<void> {
    return this.page.getByRole('button', { name, exact: true }).click();
  }

  async openChat(role: string): Promise<void> {
    await this.page
      .getByRole('button', { name: new RegExp(role) })
      .first()
      .click();
    await this.composer.waitFor();
  }

  get composer() {
    return this.page.getByRole('textbox', { name: 'Message...' });
  }

  async sendMessage(text: string): Promise<void> {
    await this.composer.fill(text);
    await this.composer.press('Enter');
  }

  waitForText(text: string | RegExp) {
    return this.page.getByText(text).filter({ visible: true }).last().waitFor();
  }

  /** Returns the texts of one sender's bubbles, from top to bottom. */
  async readMessages(name: string): Promise<string[]> {
    const rows = await this.page.getByRole('group', { name, exact: true }).all();
    const bubbles = await Promise.all(
      rows.map(async (row) => ({
        text: await readMessageRowText(row),
        top: (await row.boundingBox())?.y ?? 0,
      })),
    );
    return bubbles.sort((a, b) => a.top - b.top).map(({ text }) => text);
  }

  /** Waits until the role has sent more than `currentCount` message bubbles. */
  async waitForMoreMessages(role: string, currentCount: number): Promise<void> {
    await this.page.getByRole('group', { name: role, exact: true }).nth(currentCount).waitFor();
  }
}
