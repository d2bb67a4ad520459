/** Passes data to the home-screen widget, which is native code outside of the app. */
export interface HomeScreenWidget {
  /** The folder for images that the widget can read, ending with "/". Null without a widget. */
  cacheDirectory: string | null;
  /** Whether the widget can also read files in the app's own folders. */
  canReadAppFiles: boolean;
  /** Writes a value into the storage that the app shares with the widget. */
  setValue(key: string, text: string): Promise<void>;
  /** Writes the message that the widget shows. Android has a separate native module for this. */
  setMessage(key: string, json: string): Promise<void>;
  /** Makes the widget show the values that were written. */
  reload(): Promise<void>;
}
