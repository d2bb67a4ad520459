import type { ReactElement } from 'react';
import type { AppleButtonProps } from './appleButtonProps';

/** Renders nothing, because Sign in with Apple is only available on iOS. */
export const AppleButton = (_props: AppleButtonProps): ReactElement | null => null;
