export { formatLogArgs } from './formatLogArgs';
export { logger } from './logger';
export { loggerStore, type LogEntry, type LogLevel } from './loggerStore';
export { reportError } from './reportError';
export { runAllDespiteErrors } from './runAllDespiteErrors';
export { runInBackground } from './runInBackground';
export { initSentry, setSentryNavigation, setSentryUser } from './sentry';
