export * from './community';
export * from './contact';
export * from './content';
export * from './favorite';
export * from './group';
export * from './message';
export * from './moment';
export * from './user';
