import type { ReactElement } from 'react';
import type { AppleButtonProps } from './appleButtonProps';

/** Sign in with Apple is only available on iOS. */
export const AppleButton = (_props: AppleButtonProps): ReactElement | null => null;
