import { readStoredJson, SyncStorage } from '@/core/state';
import { createLatestValueWriter, durableStore } from '@/platform/durable-storage';
import { storageAccess } from '@/platform/storage';

interface DurableValueOptions<Value> {
  key: string;
  backupKey: string;
  /** Converts stored JSON to a value. Gets an empty object if nothing is stored. */
  parse: (json: unknown) => Value;
  /** Adds the entries of the backup to the stored value, and replaces older versions of them. */
  merge: (stored: Value, backup: Value) => Value;
  onError: (error: unknown, operation: 'read' | 'write') => void;
}

type Update<Value> = (value: Value) => Value;

/**
 * A stored value that can be changed at any time, and that loses no change if the app is closed.
 *
 * Storing the value takes some time. So each change is first written to a backup, which is stored
 * immediately, and which is removed as soon as the value is stored. If the app is closed in between,
 * the next start adds the backup to the stored value. An entry that was removed just before can then
 * return.
 */
export class DurableValue<Value> {
  private readonly backup: Value;
  /**
   * The current value. Until `load` has ended, contains only the backup and the changes since the
   * start.
   */
  private value: Value;
  /** The changes since the start, which `load` must apply to the stored value as well. */
  private readonly updatesBeforeLoad: Update<Value>[] = [];
  private isLoaded = false;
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
    if (!this.isLoaded) this.updatesBeforeLoad.push(update);
    this.value = update(this.value);
    // `trySetItem` never throws. If another tab has taken over the chats, it writes nothing.
    SyncStorage.trySetItem(this.options.backupKey, JSON.stringify(this.value));
    void this.save();
  }

  /** Reads the stored value, once. Never rejects, but resolves to false if the storage fails. */
  load(): Promise<boolean> {
    this.loading ??= this.addStoredValue();
    return this.loading;
  }

  private async addStoredValue(): Promise<boolean> {
    const stored = await this.readStoredValue();
    const isRead = stored !== undefined;
    const merged = isRead ? this.options.merge(stored, this.backup) : this.backup;
    this.value = this.updatesBeforeLoad.reduce((value, update) => update(value), merged);
    this.isLoaded = true;
    return isRead;
  }

  /** Resolves to undefined if the storage fails. */
  private async readStoredValue(): Promise<Value | undefined> {
    const { key, parse, onError } = this.options;
    let text: string;
    try {
      // Earlier versions of the app stored the value in `SyncStorage`.
      text = (await durableStore.get(key)) ?? SyncStorage.getItem(key) ?? '{}';
    } catch (error) {
      onError(error, 'read');
      return undefined;
    }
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
    // Do not overwrite a value that could not be read, or the value of another browser tab that has
    // taken over the chats.
    if (!isRead || !storageAccess.canWrite) return;
    const saved = this.value;
    const isSaved = await this.write(JSON.stringify(saved));
    const isNewest = saved === this.value;
    if (isSaved && isNewest) SyncStorage.removeItem(this.options.backupKey);
  }
}
