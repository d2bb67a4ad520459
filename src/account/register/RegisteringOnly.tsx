import { Redirect } from 'expo-router';
import { useState, type ReactNode } from 'react';
import { maySeeSteps } from './registration';

/** Whoever has done all steps, and comes by the browser's history, belongs with the chats. */
export function RegisteringOnly({ children }: { children: ReactNode }) {
  // Read once: the last step leads on by itself.
  const [hasSteps] = useState(maySeeSteps);
  return hasSteps ? children : <Redirect href="/" />;
}
