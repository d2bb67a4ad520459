export * from './communityApi';
export * from './communityQueryKeys';
export * from './records';
