import { Redirect } from 'expo-router';
import { useState, type ReactNode } from 'react';
import { canOpenRegistration } from './registration';

/**
 * Redirects users who are not registering, for example after going back in the browser's history.
 */
export function RegisteringOnly({ children }: { children: ReactNode }) {
  // Read this only once. The last step ends the registration and then opens the next screen itself,
  // so this component must not redirect.
  const [hasSteps] = useState(canOpenRegistration);
  return hasSteps ? children : <Redirect href="/" />;
}
