import { Redirect } from 'expo-router';
import { useState, type ReactNode } from 'react';
import { canOpenRegistration } from './registration';

/**
 * Redirects users who are not registering, for example after going back in the browser's history.
 */
export function RegisteringOnly({ children }: { children: ReactNode }) {
  // Read only once, because the last step navigates by itself after it has ended the registration.
  const [hasSteps] = useState(canOpenRegistration);
  return hasSteps ? children : <Redirect href="/" />;
}
