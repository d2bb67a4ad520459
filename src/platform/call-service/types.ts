/** What stands in the phone's notices while a call runs. */
export interface CallNotice {
  title: string;
  text: string;
  /** With these the service reports to the server by itself that the call still runs. */
  heartbeat?: {
    baseUrl: string;
    accessToken: string;
    deviceId: string;
    conversationId: string;
    intervalMs: number;
  };
}

/** Keeps a call alive, with its microphone, while the user looks at another app. */
export interface CallService {
  /** Whether it is part of this build. Without it Android may put a call to rest in the background. */
  isThere(): boolean;
  /** Asks for the permission to show notices, if that may still be asked. */
  askToNotify(): Promise<void>;
  start(notice: CallNotice): Promise<void>;
  stop(): Promise<void>;
}
