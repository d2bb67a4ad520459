export * from './actions';
export * from './composed';
export * from './kinds';
export * from './promptActions';
export * from './readContent';
export * from './recalled';
export * from './replyActions';
export * from './server';
