import { settings } from '../settings';

export const buildChannel: string = settings.distributionChannel || 'overseas';
