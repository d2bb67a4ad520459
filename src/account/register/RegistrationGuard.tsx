import { Redirect } from 'expo-router';
import { useState, type ReactNode } from 'react';
import { canOpenRegistrationSteps } from './registration';

/**
 * Redirects users who are not registering, for example if they go back to a registration step after
 * the last step.
 */
export function RegistrationGuard({ children }: { children: ReactNode }) {
  // Keep the value of the first render. The last step opens the next screen itself, so do not
  // redirect when the registration ends.
  const [hasSteps] = useState(canOpenRegistrationSteps);
  return hasSteps ? children : <Redirect href="/" />;
}
