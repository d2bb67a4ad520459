import { setStringAsync } from 'expo-clipboard';

/** Puts a text on the clipboard. It rejects where the device or the browser does not let it. */
export async function copyText(text: string): Promise<void> {
  if (!(await setStringAsync(text))) throw new Error('The clipboard took no text');
}
