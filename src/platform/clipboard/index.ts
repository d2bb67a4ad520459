import { setStringAsync } from 'expo-clipboard';

/** Copies text to the clipboard. Rejects if the device or the browser does not allow this. */
export async function copyText(text: string): Promise<void> {
  const isCopied = await setStringAsync(text);
  if (!isCopied) throw new Error('The clipboard refused the text');
}
