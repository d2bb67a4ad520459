export { LoadingScreen } from './later/LoadingScreen';
export {
  createLazyScreen,
  createPreloadedComponent,
  withPreloadedArea,
} from './later/lazyComponents';
export { Messages } from './messages/Messages';
export { RootLayout } from './start/RootLayout';
export { Layout } from './tabs/Layout';
export { adaptPageToIosTabBar } from './tabs/adaptPageToIosTabBar';
