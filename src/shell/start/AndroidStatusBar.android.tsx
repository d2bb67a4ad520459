import { StatusBar } from 'expo-status-bar';
import { useEffect, useState } from 'react';

/** By then the window is the app's own, and keeps what it is told. */
const PAUSE = 100;

/** The bar's letters and signs stand out from the theme. */
export function AndroidStatusBar() {
  const [isDue, setIsDue] = useState(false);
  useEffect(() => {
    const timer = setTimeout(setIsDue, PAUSE, true);
    return () => clearTimeout(timer);
  }, []);
  return isDue ? <StatusBar animated style="auto" /> : null;
}
