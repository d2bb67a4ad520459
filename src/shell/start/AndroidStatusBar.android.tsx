import { StatusBar } from 'expo-status-bar';
import { useEffect, useState } from 'react';

/**
 * Delay before the style of the status bar is set, because Android ignores the style while the
 * app's window is being created.
 */
const STATUS_BAR_STYLE_DELAY_MS = 100;

/** Adapts the colour of the status bar's text and icons to the current theme. */
export function AndroidStatusBar() {
  const [canSetStyle, setCanSetStyle] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setCanSetStyle(true), STATUS_BAR_STYLE_DELAY_MS);
    return () => clearTimeout(timer);
  }, []);
  return canSetStyle ? <StatusBar animated style="auto" /> : null;
}
