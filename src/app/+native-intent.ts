export { getRouteForLink as redirectSystemPath } from '@/shell/start/getRouteForLink';
