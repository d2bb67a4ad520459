/** The notification that Android shows during a call. */
export interface CallNotification {
  title: string;
  text: string;
  /** Lets the native service report to the server that the call continues, without JavaScript. */
  heartbeat?: {
    baseUrl: string;
    accessToken: string;
    deviceId: string;
    conversationId: string;
    intervalMs: number;
  };
}

/** An Android foreground service that keeps a call running while another app is open. */
export interface CallService {
  /** Whether this build contains the service. Without it, Android may stop calls in the background. */
  isAvailable(): boolean;
  /** Asks the user for permission to show notifications, if Android still allows the question. */
  requestNotificationPermission(): Promise<void>;
  start(notice: CallNotification): Promise<void>;
  stop(): Promise<void>;
}
