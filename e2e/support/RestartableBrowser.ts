import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { type Browser, chromium } from 'playwright-core';
import { findOrInstallChromium as findChromium } from '../../scripts/findOrInstallChromium';
import {
  prepareBrowserContext,
  SimulatedPhoneInBrowser,
  type TestBackendAndBrowser,
} from './world';

/**
 * A browser with its own process and profile, so that tests can simulate a crash or a restart of
 * the browser.
 */
export class RestartableBrowser {
  private readonly profile = fs.mkdtempSync(path.join(os.tmpdir(), 'ombrin-profile-'));
  private process?: ChildProcess;
  private browser?: Browser;

  constructor(private readonly world: TestBackendAndBrowser) {}

  async start(): Promise<SimulatedPhoneInBrowser> {
    const portFile = path.join(this.profile, 'DevToolsActivePort');
    fs.rmSync(portFile, { force: true });
    const flags = ['headless=new', 'no-sandbox', 'no-first-run', 'disable-gpu', 'lang=en-US'];
    // Turn off the browser's own updates and requests, which would otherwise start with each new
    // profile.
    flags.push('disable-background-networking', 'disable-component-update', 'disable-sync');
    flags.push('remote-debugging-port=0', `user-data-dir=${this.profile}`);
    // Start the browser in its own process group, so that `crash` can end all processes of the
    // browser.
    this.process = spawn(findChromium(), [...flags.map((flag) => `--${flag}`), 'about:blank'], {
      detached: true,
      stdio: 'ignore',
    });
    while (!/\n/.test(fs.existsSync(portFile) ? fs.readFileSync(portFile, 'utf8') : '')) {
      await new Promise((resolve) => setTimeout(resolve, 20));
    }
    const [number] = fs.readFileSync(portFile, 'utf8').split('\n');
    this.browser = await chromium.connectOverCDP(`http://127.0.0.1:${number}`);
    const context = this.browser.contexts()[0]!;
    await prepareBrowserContext(context);
    const page = context.pages()[0] ?? (await context.newPage());
    await page.setViewportSize({ width: 390, height: 844 });
    return new SimulatedPhoneInBrowser(this.world, context, page);
  }

  /** Kills the browser. Data that is only in memory is lost. */
  crash(): Promise<void> {
    return this.end(() => process.kill(-this.process!.pid!, 'SIGKILL'));
  }

  /**
   * Kills the browser and removes the local storage, to simulate a crash before the browser has
   * saved the storage to the disk.
   */
  async crashBeforeStorageIsSaved(): Promise<void> {
    await this.crash();
    const storage = path.join(this.profile, 'Default', 'Local Storage');
    fs.rmSync(storage, { recursive: true, force: true });
  }

  /** Closes the browser normally, so that all data is written to the disk. */
  async quit(): Promise<void> {
    const session = await this.browser!.newBrowserCDPSession();
    await this.end(() => void session.send('Browser.close').catch(() => undefined));
  }

  async remove(): Promise<void> {
    if (this.process?.exitCode === null && !this.process.signalCode) await this.crash();
    fs.rmSync(this.profile, { recursive: true, force: true, maxRetries: 5 });
  }

  private async end(stop: () => void): Promise<void> {
    const ended = once(this.process!, 'exit');
    stop();
    await ended;
    await this.browser?.close().catch(() => undefined);
  }
}
