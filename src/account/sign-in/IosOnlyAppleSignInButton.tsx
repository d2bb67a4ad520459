import type { ReactElement } from 'react';
import type { AppleSignInButtonProps } from './appleButtonProps';

/** Renders nothing, because Sign in with Apple is only available on iOS. */
export const IosOnlyAppleSignInButton = (_props: AppleSignInButtonProps): ReactElement | null =>
  null;
