export { DatasetKey, getDataProxyItem, getDataProxyList, type DataProxyPage } from './dataSets';
export * from './templateRoles';
