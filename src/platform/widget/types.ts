/** The home-screen widget: native code that reads what the app leaves for it. */
export interface WidgetHost {
  /** Where the widget can read pictures, ending with "/"; null where there is no widget. */
  cacheDirectory: string | null;
  /** Whether it reads the app's own files in place. */
  readsAppFiles: boolean;
  /** Writes one text under one key of the storage that it shares with the app. */
  setValue(key: string, text: string): Promise<void>;
  /** The same for the record of its message, which Android keeps apart. */
  setMessage(key: string, json: string): Promise<void>;
  /** Asks the system to draw it anew. */
  reload(): Promise<void>;
}
