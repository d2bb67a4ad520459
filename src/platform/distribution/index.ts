import { settings } from '../settings';

export const appDistributionChannel: string = settings.distributionChannel || 'overseas';
