import { Redirect } from 'expo-router';
import { useState, type ReactNode } from 'react';
import { canUserVisitRegistrationPages } from './registration';

/**
 * Redirects users who are not registering, for example if they go back to a registration step after
 * the last step.
 */
export function OnlyDuringRegistration({ children }: { children: ReactNode }) {
  // Check this only on the first render. After the last step, the app already opens the next
  // screen, and a redirect would replace that screen.
  const [hasSteps] = useState(canUserVisitRegistrationPages);
  return hasSteps ? children : <Redirect href="/" />;
}
