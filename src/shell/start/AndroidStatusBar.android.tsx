import { StatusBar } from 'expo-status-bar';
import { useEffect, useState } from 'react';

/** Android ignores the style if it is set earlier, while the app's window is being created. */
const STYLE_DELAY_MS = 100;

/** Makes the text and icons of the status bar readable on the current theme. */
export function AndroidStatusBar() {
  const [canSetStyle, setCanSetStyle] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setCanSetStyle(true), STYLE_DELAY_MS);
    return () => clearTimeout(timer);
  }, []);
  return canSetStyle ? <StatusBar animated style="auto" /> : null;
}
