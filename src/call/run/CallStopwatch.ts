/**
 * Measures how long the user is connected to the role's AI agent, which is the time that the user
 * pays for. Uses `performance.now()`, so that changes of the device's clock have no effect.
 */
export class CallStopwatch {
  private connectedAt?: number;
  private connectionLostAt?: number;

  /** Call this when the AI agent enters the room. Returns false if the time has already started. */
  start(): boolean {
    if (this.connectedAt !== undefined) return false;
    this.connectedAt = performance.now();
    return true;
  }

  /**
   * Stops the time at `since`, a `performance.now()` timestamp. If the connection recovers, the
   * interruption counts as well.
   */
  markConnectionLost(since: number): void {
    this.connectionLostAt = since;
  }

  markConnectionRecovered(): void {
    this.connectionLostAt = undefined;
  }

  get hasStarted(): boolean {
    return this.connectedAt !== undefined;
  }

  getDurationMs(): number {
    if (this.connectedAt === undefined) return 0;
    return Math.max(0, (this.connectionLostAt ?? performance.now()) - this.connectedAt);
  }
}
