export * from './appConfig';
export * from './cn';
export * from './deviceId';
export * from './json';
