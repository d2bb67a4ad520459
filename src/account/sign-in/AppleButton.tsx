import type { ReactElement } from 'react';
import type { AppleButtonProps } from './appleButtonProps';

/** Only Apple's own phones have it. */
export const AppleButton = (_props: AppleButtonProps): ReactElement | null => null;
