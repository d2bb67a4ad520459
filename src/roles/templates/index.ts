export { DatasetKey, getDataProxyItem, getDataProxyList, type DataProxyPage } from './dataProxyApi';
export * from './templateRoles';
