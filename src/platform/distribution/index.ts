import { settings } from '../settings';

/** The distribution channel that this build is for. */
export const buildChannel: string = settings.distributionChannel || 'overseas';
