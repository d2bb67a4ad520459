import { Redirect } from 'expo-router';
import { useState, type ReactNode } from 'react';
import { canOpenRegistration } from './registration';

/**
 * Redirects users who have no registration to finish, for example after going back in the browser's
 * history.
 */
export function RegisteringOnly({ children }: { children: ReactNode }) {
  // Read this only once. The last step ends the registration and then opens the next screen itself.
  // This component must not redirect in the meantime.
  const [hasSteps] = useState(canOpenRegistration);
  return hasSteps ? children : <Redirect href="/" />;
}
