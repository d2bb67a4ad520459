import { AnalyticsClient } from './AnalyticsClient';

export const analyticsClient = new AnalyticsClient();
