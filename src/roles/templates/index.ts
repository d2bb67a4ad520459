export * from './templateRoles';
