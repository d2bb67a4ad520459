/** The notification that Android shows during a call. */
export interface VoiceCallForegroundServiceOptions {
  title: string;
  text: string;
  /**
   * If set, the native service reports to the server every `intervalMs` that the call continues.
   * The app's JavaScript cannot do this reliably, because Android may suspend it.
   */
  heartbeat?: {
    baseUrl: string;
    accessToken: string;
    deviceId: string;
    conversationId: string;
    intervalMs: number;
  };
}

/** An Android foreground service that keeps a call running while another app is open. */
export interface VoiceCallForegroundService {
  /**
   * Whether this build contains the foreground service, without which Android may end calls in the
   * background.
   */
  isAvailable(): boolean;
  /**
   * Asks the user for permission to show notifications. Does nothing if the user has already
   * decided.
   */
  requestNotificationPermission(): Promise<void>;
  start(notice: VoiceCallForegroundServiceOptions): Promise<void>;
  stop(): Promise<void>;
}
