export { LoadingScreen } from './later/LoadingScreen';
export { createPreloadedComponent, createLazyScreen } from './later/lazyComponents';
export { Messages } from './messages/Messages';
export { RootLayout } from './start/RootLayout';
export { Layout } from './tabs/Layout';
export { adaptPageToIosTabBar } from './tabs/adaptPageToIosTabBar';
