import { readStoredJson, SyncStorage } from '@/core/state';
import { createLatestValueWriter, durableStore } from '@/platform/durable-storage';
import { storageAccess } from '@/platform/storage';

interface DurableValueOptions<Value> {
  key: string;
  backupKey: string;
  /** Converts stored JSON to a value. Gets an empty object if nothing is stored. */
  parse: (json: unknown) => Value;
  /** Combines the stored value with a backup, which may be newer but incomplete. */
  merge: (stored: Value, backup: Value) => Value;
  onError: (error: unknown, operation: 'read' | 'write') => void;
}

type Update<Value> = (value: Value) => Value;

/**
 * A stored value that can be changed at any time, and that loses no change if the app is closed.
 *
 * Storing the value takes some time, so each change is first written to a backup, which is stored
 * immediately. The next start merges a remaining backup with the value.
 */
export class DurableValue<Value> {
  private readonly backup: Value;
  private value: Value;
  /**
   * Changes made before `load` has finished. `load` applies them again to the stored value. After
   * that, undefined.
   */
  private earlyUpdates: Update<Value>[] | undefined = [];
  private loading?: Promise<boolean>;
  /** If there are several calls at once, writes only the newest text. Never rejects. */
  private readonly write: (text: string) => Promise<boolean>;

  constructor(private readonly options: DurableValueOptions<Value>) {
    const { key, backupKey, parse, onError } = options;
    this.backup = parse(readStoredJson(backupKey, {}));
    this.value = this.backup;
    this.write = createLatestValueWriter(durableStore, key, (error) => onError(error, 'write'));
  }

  /** Returns the value. Until `load` has ended, the value may be incomplete. */
  get(): Value {
    return this.value;
  }

  /** Changes the value. `update` may be called twice, so it must have no side effects. */
  change(update: Update<Value>): void {
    this.earlyUpdates?.push(update);
    this.value = update(this.value);
    // If the storage is full, `note` shows a warning instead of throwing an error.
    SyncStorage.note(this.options.backupKey, JSON.stringify(this.value));
    void this.save();
  }

  /**
   * Reads the stored value. Never rejects, but resolves to false if the storage fails. Later calls
   * return the same promise.
   */
  load(): Promise<boolean> {
    this.loading ??= this.addStoredValue();
    return this.loading;
  }

  private async addStoredValue(): Promise<boolean> {
    const { merge, parse } = this.options;
    const text = await this.readStoredText();
    const isRead = text !== undefined;
    const stored = isRead ? this.parseStoredText(text) : parse({});
    const merged = merge(stored, this.backup);
    this.value = (this.earlyUpdates ?? []).reduce((value, update) => update(value), merged);
    this.earlyUpdates = undefined;
    return isRead;
  }

  /** Resolves to undefined if the storage fails. */
  private async readStoredText(): Promise<string | undefined> {
    const { key, onError } = this.options;
    try {
      // Earlier versions of the app stored the value in `SyncStorage`.
      return (await durableStore.get(key)) ?? SyncStorage.getItem(key) ?? '{}';
    } catch (error) {
      onError(error, 'read');
      return undefined;
    }
  }

  private parseStoredText(text: string): Value {
    const { parse, onError } = this.options;
    try {
      return parse(JSON.parse(text));
    } catch (error) {
      // The text is corrupt, so the old value is lost.
      onError(error, 'read');
      return parse({});
    }
  }

  private async save(): Promise<void> {
    const isRead = await this.load();
    // Write nothing if this would delete data: a value that could not be read, or the value of
    // another browser tab, which has taken over the chats.
    if (!isRead || !storageAccess.canWrite) return;
    const saved = this.value;
    const isSaved = await this.write(JSON.stringify(saved));
    const isNewest = saved === this.value;
    if (isSaved && isNewest) SyncStorage.removeItem(this.options.backupKey);
  }
}
