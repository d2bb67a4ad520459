import type { NativeValue } from './NativeValue';

type Listener = (...args: NativeValue[]) => void;

export class SimulatedExpoEventEmitter {
  private readonly listeners = new Map<string, Set<Listener>>();

  addListener(event: string, listener: Listener) {
    const set = this.listeners.get(event) ?? new Set();
    this.listeners.set(event, set.add(listener));
    return { remove: () => void set.delete(listener) };
  }
  removeListener(event: string, listener: Listener): void {
    this.listeners.get(event)?.delete(listener);
  }
  removeAllListeners(event: string): void {
    this.listeners.delete(event);
  }
  emit(event: string, ...args: unknown[]): void {
    [...(this.listeners.get(event) ?? [])].forEach((listener) => listener(...args));
  }
  listenerCount(event: string): number {
    return this.listeners.get(event)?.size ?? 0;
  }
}

export class SimulatedExpoNativeModule extends SimulatedExpoEventEmitter {}

/**
 * A JavaScript object that stands for a native object. The app frees the native object with
 * `release`.
 */
export class SimulatedExpoSharedObject extends SimulatedExpoEventEmitter {
  protected isReleased = false;

  release(): void {
    this.isReleased = true;
  }
  protected assertNotReleased(): void {
    if (this.isReleased) {
      throw new Error(`The native half of this ${this.constructor.name} has been released`);
    }
  }
}

export class SimulatedExpoSharedRef extends SimulatedExpoSharedObject {}
