import { settings } from '../settings';

/** The distribution channel that this build is for. */
export const declaredChannel: string = settings.distributionChannel || 'overseas';
