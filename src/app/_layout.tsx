import '@/ui/theme/global.css';

export { LoadingScreen as SuspenseFallback, RootLayout as default } from '@/shell';
