export * from './assets';
export * from './bills';
export * from './enough';
export { useAssets } from './useAssets';
