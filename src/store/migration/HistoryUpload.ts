import { logger } from '@/core/diagnostics';
import { EVENTS, listenToEvent } from '@/core/events';
import { getContacts } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { isConnected, subscribeToConnectionChanges } from '@/platform/network';
import { initMigration } from './historyUploadQueue';
import {
  getMigrationState,
  isHistoryUploading,
  pauseMigration,
  resumeMigration,
  type MigrationState,
} from './historyUploadState';
import { uploadChatHistories } from './uploadChatHistories';

interface HistoryUploadSnapshot {
  state: MigrationState;
  isOnline: boolean;
}

/**
 * Uploads the device's whole chat history while the device is online. In this file, "migration"
 * means this upload.
 */
export class HistoryUpload {
  /** Whether `startMigration` was called. Until then, the upload cannot be resumed. */
  private isStarted = false;
  /** Aborted when the upload is paused. */
  private controller = new AbortController();
  private snapshot: HistoryUploadSnapshot = { state: getMigrationState(), isOnline: true };
  private readonly listeners = new Set<() => void>();

  readonly getSnapshot = (): HistoryUploadSnapshot => this.snapshot;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  /**
   * Pauses the upload when the device goes offline, and resumes it when the device is online again.
   * Returns a function that stops the upload.
   */
  attach(): () => void {
    // If the app was closed during the upload, the stored status is still "running".
    this.pause();
    const stopListening = [
      subscribeToConnectionChanges((isOnline) => this.setOnline(isOnline)),
      listenToEvent(EVENTS.LOGOUT, () => this.stop()),
    ];
    void isConnected().then((isOnline) => this.setOnline(isOnline));
    return () => {
      stopListening.forEach((stop) => stop());
      this.stop();
    };
  }

  /**
   * Starts the upload of all chats, or continues an unfinished upload, for example after a restart
   * of the app.
   */
  readonly startMigration = (): void => {
    const chatIds = getContacts()
      .map(({ id }) => id)
      .filter((id) => id !== OFFICIAL_ASSISTANT_ID);
    if (chatIds.length === 0) {
      logger.log('No chats to migrate');
      return;
    }
    initMigration(chatIds);
    this.isStarted = true;
    this.resumeIfOnline();
  };

  /** Pauses the upload until `resume` is called or the device reconnects to a network. */
  readonly pause = (): void => {
    this.controller.abort();
    // The sync service skips its regular uploads while the status is "running", so store "paused".
    if (isHistoryUploading()) pauseMigration();
    this.refreshState();
  };

  /** Continues the upload, unless the device is offline or `startMigration` was not called. */
  readonly resume = (): void => {
    if (!this.isStarted || !this.snapshot.isOnline) return;
    // If the upload is already running, cancel it first, so that it does not run twice.
    this.controller.abort();
    this.controller = new AbortController();
    resumeMigration();
    this.refreshState();
    void uploadChatHistories(this.controller.signal, this.refreshState);
  };

  readonly refreshState = (): void => {
    this.snapshot = { ...this.snapshot, state: getMigrationState() };
    this.listeners.forEach((listener) => listener());
  };

  private stop(): void {
    this.isStarted = false;
    this.pause();
  }

  private setOnline(isOnline: boolean): void {
    this.snapshot = { ...this.snapshot, isOnline };
    this.resumeIfOnline();
  }

  private resumeIfOnline(): void {
    if (this.snapshot.isOnline) this.resume();
    else this.pause();
  }
}

export const historyUpload = new HistoryUpload();
