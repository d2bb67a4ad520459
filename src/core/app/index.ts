export * from './appConfig';
export * from './cn';
export * from './compareVersion';
export * from './deviceId';
export * from './json';
export * from './truncate';
