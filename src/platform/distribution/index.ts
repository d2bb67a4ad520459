import { settings } from '../settings';

/** The channel that this build is made for, as its settings name it. */
export const declaredChannel: string = settings.distributionChannel || 'overseas';
