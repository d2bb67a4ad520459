/** Passes data to the home-screen widget, which is native code outside of the app. */
export interface HomeScreenWidget {
  /**
   * The folder for images that the widget can read, ending with "/". Null if the app has no widget,
   * for example in browsers.
   */
  cacheDirectory: string | null;
  /** Whether the widget can also read files in the app's own folders. */
  canReadAppFiles: boolean;
  /** Writes a value into the storage that the app shares with the widget. */
  setValue(key: string, text: string): Promise<void>;
  /**
   * Stores the message that the widget shows. Do not use `setValue` for this, because Android
   * stores the message with another native module.
   */
  setMessage(key: string, json: string): Promise<void>;
  /** Makes the widget show the values that were written. */
  reload(): Promise<void>;
}
