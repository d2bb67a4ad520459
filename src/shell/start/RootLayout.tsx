import { QueryClientProvider } from '@tanstack/react-query';
// Sets the language. Must run before the first render.
import '@/core/i18n';
import { queryClient } from '@/core/query';
import { withCrashReportingOnPhones } from '@/platform/crash-reporting/withCrashReportingOnPhones';
import { settings } from '@/platform/settings';
// Handles steps in the browser's history. Must load before the router starts.
import '@/ui/kit/navigation/historySteps';
import { ThemeProvider } from '@/ui/theme';
import { AfterPaint } from '../later/AfterPaint';
import { createPreloadedComponent, preloadSignIn, StartupTasks } from '../later/lazyComponents';
import { LogConsole } from './LogConsole';
import { NativeGestureAndKeyboardProviders } from './NativeGestureAndKeyboardProviders';
import { RootStack } from './RootStack';
import { useAreFontsReady } from './useAreFontsReady';

// Start loading the sign-in screen now, not at the first render, because signed-out users see a
// blank page until the screen is loaded.
preloadSignIn();

const GlobalOverlays = createPreloadedComponent('GlobalOverlays');
const MessageDatabaseInitializer = createPreloadedComponent('MessageDatabaseInitializer');

function Layout() {
  const areFontsReady = useAreFontsReady();
  if (!areFontsReady) return null;
  return (
    <QueryClientProvider client={queryClient}>
      <ThemeProvider>
        <NativeGestureAndKeyboardProviders>
          <RootStack />
          <AfterPaint>
            <StartupTasks />
          </AfterPaint>
          <AfterPaint>
            <MessageDatabaseInitializer />
            <GlobalOverlays />
            <LogConsole />
          </AfterPaint>
        </NativeGestureAndKeyboardProviders>
      </ThemeProvider>
    </QueryClientProvider>
  );
}

export const RootLayout = withCrashReportingOnPhones(Layout, settings.crashReportingDsn);
