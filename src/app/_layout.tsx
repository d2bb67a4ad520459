import '@/ui/theme/global.css';

export { RootLayout as default } from '@/shell';
