export * from './communityApi';
export * from './communityKeys';
export * from './records';
