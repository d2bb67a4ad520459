export { formatLogArgs } from './formatLogArgs';
export { logger } from './logger';
export { loggerStore, type LogEntry, type LogLevel } from './loggerStore';
export { reportError } from './reportError';
export { runInBackground } from './runInBackground';
export { initSentry, setSentryNavigation, setSentryUser } from './sentry';
