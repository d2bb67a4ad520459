import type { ReactElement } from 'react';
import type { AppleSignInButtonProps } from './appleButtonProps';

/** Renders nothing in browsers, because the app offers Sign in with Apple only on iOS. */
export const IosOnlyAppleSignInButton = (_props: AppleSignInButtonProps): ReactElement | null =>
  null;
