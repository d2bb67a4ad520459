import { QueryClientProvider } from '@tanstack/react-query';
// Sets the language before anything is drawn.
import '@/core/i18n';
import { queryClient } from '@/core/query';
import { watchRoot } from '@/platform/crash-reporting/watchRoot';
import { settings } from '@/platform/settings';
import { ThemeProvider } from '@/ui/theme';
import { AfterPaint } from '../later/AfterPaint';
import { later, StartupTasks } from '../later/later';
import { LogConsole } from './LogConsole';
import { PhoneRoots } from './PhoneRoots';
import { RootStack } from './RootStack';
import { useAreFontsThere } from './useAreFontsThere';

const AboveScreens = later('AboveScreens');
const MessageDatabase = later('MessageDatabase');

/** What stands around all screens. */
const Layout = () =>
  useAreFontsThere() ? (
    <QueryClientProvider client={queryClient}>
      <ThemeProvider>
        <PhoneRoots>
          <RootStack />
          <AfterPaint>
            <StartupTasks />
          </AfterPaint>
          <AfterPaint>
            <MessageDatabase />
            <AboveScreens />
            <LogConsole />
          </AfterPaint>
        </PhoneRoots>
      </ThemeProvider>
    </QueryClientProvider>
  ) : null;

export const RootLayout = watchRoot(Layout, settings.crashReportingDsn);
