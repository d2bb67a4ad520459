import vm from 'node:vm';
import { now, setImmediate, setTimeout } from './node';
import type { SimulatedScreen } from './screen';
import type { SimulatedView } from './SimulatedView';

/*
 * This file simulates Reanimated's JavaScript runtime, in which animations and gestures run on a
 * phone. Values are copied between the runtimes as the native library copies them, so a worklet
 * sees only what it would see on a phone.
 */

type ValueUnpacker = (value: object, kind: string) => unknown;

interface AnimationThread {
  Object: ObjectConstructor;
  Array: ArrayConstructor;
  Map: MapConstructor;
  Set: SetConstructor;
  __valueUnpacker: ValueUnpacker;
  __remoteFunctionUnpacker: (name: string) => object;
  __callMicrotasks?: () => void;
  [name: string]: unknown;
}

/**
 * A value that React Native passes to the separate JavaScript runtime for animations. `deserialize`
 * creates a copy of the value there.
 */
export class SerializedWorkletValue {
  readonly __serializableRef = true;
  private cachedValue: unknown;
  private isCached = false;

  constructor(
    private readonly create: () => unknown,
    /**
     * The value before it was copied. If the animation code passes the copied value back to React
     * Native, React Native gets `original`.
     */
    public original: unknown,
    private readonly isCacheable = false,
  ) {}

  deserialize(): unknown {
    if (this.isCached) return this.cachedValue;
    const value = this.create();
    if (this.isCacheable) {
      this.cachedValue = value;
      this.isCached = true;
    }
    return value;
  }
}

const copyToAnimationThread = (value: unknown): unknown =>
  value instanceof SerializedWorkletValue ? value.deserialize() : value;

/** Copies plain data from Reanimated's runtime to React Native's. */
function copyFromAnimationThread(value: unknown): unknown {
  if (value instanceof SerializedWorkletValue)
    return value.original === value ? value : copyFromAnimationThread(value.original);
  if (Array.isArray(value)) return Array.from(value, copyFromAnimationThread);
  if (value && typeof value === 'object' && !('__workletHash' in value)) {
    return Object.fromEntries(
      Object.entries(value).map(([key, item]) => [key, copyFromAnimationThread(item)]),
    );
  }
  return value;
}

interface AnimationThreadOptions {
  report: (error: unknown) => void;
  screen: Pick<SimulatedScreen, 'animate' | 'command' | 'frameOf'>;
}

export function simulateAnimationThread({ report, screen }: AnimationThreadOptions) {
  const ui = vm.createContext({}) as unknown as AnimationThread;
  vm.runInContext('globalThis.global = globalThis', ui as never);
  ui.Object = vm.runInContext('Object', ui as never);
  ui.Array = vm.runInContext('Array', ui as never);
  ui.Map = vm.runInContext('Map', ui as never);
  ui.Set = vm.runInContext('Set', ui as never);
  const flags = new Map<string, boolean>();

  const serialize = (value: unknown) => new SerializedWorkletValue(() => value, value);
  const entriesOf = (from: object): [string, unknown][] => Object.entries(from);
  const serializeObject = (from: object, isLasting = false) =>
    new SerializedWorkletValue(
      () => {
        const made = new ui.Object() as Record<string, unknown>;
        for (const [key, item] of entriesOf(from)) made[key] = copyToAnimationThread(item);
        return made;
      },
      from,
      isLasting,
    );
  const serializeArray = (from: unknown[], isLasting = false) =>
    new SerializedWorkletValue(
      () => ui.Array.from(from.map(copyToAnimationThread)),
      from,
      isLasting,
    );
  const serializeForUnpacker = (from: object, kind: string) =>
    new SerializedWorkletValue(
      () => ui.__valueUnpacker(serializeObject(from).deserialize() as object, kind),
      from,
      true,
    );

  /**
   * Code in Reanimated's JavaScript runtime cannot call React Native's functions directly, so it
   * gets a placeholder for each function. This map contains the function for each placeholder.
   */
  const functions = new WeakMap<object, (...args: unknown[]) => unknown>();
  const serializeFunction = (call: (...args: unknown[]) => unknown) =>
    new SerializedWorkletValue(
      () => {
        const guard = ui.__remoteFunctionUnpacker(call.name);
        functions.set(guard, call);
        return guard;
      },
      call,
      true,
    );

  const run = (worklet: SerializedWorkletValue): unknown =>
    (worklet.deserialize() as () => unknown)();
  const runLater = (work: () => void) =>
    setImmediate(() => {
      try {
        work();
      } catch (error) {
        report(error);
      }
    });

  // The simulated phone has no native code, so set the globals that the native code of
  // `react-native-worklets` adds on a real phone.
  let frameCallbacks: ((time: number) => void)[] = [];
  const callOnReactNative = (target: (...args: unknown[]) => unknown, args?: unknown) => {
    const values = (copyFromAnimationThread(args) as unknown[] | undefined) ?? [];
    runLater(() => (functions.get(target) ?? target)(...values));
  };
  Object.assign(ui, {
    __RUNTIME_KIND: 2,
    _WORKLET: true,
    _IS_FABRIC: true,
    _toString: String,
    __DEV__: false,
    console,
    performance: { now },
    _log: () => undefined,
    _getAnimationTimestamp: now,
    __customSerializationRegistry: new ui.Array(),
    _createSerializableString: serialize,
    _createSerializableNumber: serialize,
    _createSerializableBoolean: serialize,
    _createSerializableBigInt: serialize,
    _createSerializableUndefined: () => serialize(undefined),
    _createSerializableNull: () => serialize(null),
    _createSerializableArray: (value: unknown[]) => serialize(value),
    _createSerializableHostObject: serialize,
    _createSerializableSynchronizable: serialize,
    _scheduleTimeoutCallback: (delay: number, id: number) =>
      setTimeout(
        () => runLater(() => (ui.__runTimeoutCallback as (id: number) => void)?.(id)),
        delay,
      ),
    __nativeRequestAnimationFrame: (call: (time: number) => void) => {
      if (frameCallbacks.push(call) === 1) {
        setTimeout(() => {
          const calls = frameCallbacks;
          frameCallbacks = [];
          runLater(() => {
            const time = now();
            ui.__frameTimestamp = time;
            calls.forEach((each) => each(time));
            ui.__callMicrotasks?.();
            ui.__frameTimestamp = undefined;
          });
        }, 16);
      }
    },
    // On a phone, the native code of Reanimated provides the following functions.
    _updateProps: (changes: { shadowNodeWrapper: { tag: number }; updates: object }[]) =>
      changes.forEach(({ shadowNodeWrapper, updates }) =>
        screen.animate(
          shadowNodeWrapper.tag,
          copyFromAnimationThread(updates) as Record<string, unknown>,
        ),
      ),
    _maybeFlushUIUpdatesQueue: () => undefined,
    _setGestureState: () => undefined,
    _measure: (view: SimulatedView) => {
      const { x, y, width, height } = screen.frameOf(view);
      return serializeObject({ x, y, width, height, pageX: x, pageY: y }).deserialize();
    },
    _dispatchCommand: (view: SimulatedView, name: string, args: unknown[]) =>
      screen.command(view, name, copyFromAnimationThread(args) as unknown[]),
    _obtainProp: () => undefined,
    _notifyAboutProgress: () => undefined,
    _notifyAboutEnd: () => undefined,
  });

  const host = {
    /**
     * Runs Reanimated's setup code. The library passes three values for each piece of code: the
     * code, its location and its source map. Only the code is needed here.
     */
    loadUnpackers: (...pieces: string[]) =>
      pieces.forEach((code, i) => i % 3 === 0 && vm.runInContext(`(${code})()`, ui as never)),
    createSerializableString: serialize,
    createSerializableNumber: serialize,
    createSerializableBoolean: serialize,
    createSerializableBigInt: serialize,
    createSerializableUndefined: () => serialize(undefined),
    createSerializableNull: () => serialize(null),
    createSerializableHostObject: serialize,
    createSerializableTurboModuleLike: (props: object) => serializeObject(props),
    createSerializableObject: serializeObject,
    createSerializableArray: serializeArray,
    createSerializableMap: (keys: unknown[], values: unknown[]) =>
      new SerializedWorkletValue(
        () =>
          new ui.Map(
            keys.map((key, i) => [copyToAnimationThread(key), copyToAnimationThread(values[i])]),
          ),
        keys,
      ),
    createSerializableSet: (values: unknown[]) =>
      new SerializedWorkletValue(() => new ui.Set(values.map(copyToAnimationThread)), values),
    createSerializableError: (name: string, message: string) =>
      serialize(Object.assign(new Error(message), { name })),
    createSerializableRegExp: (pattern: string, flags: string) =>
      serialize(new RegExp(pattern, flags)),
    createSerializableArrayBuffer: serialize,
    createSerializableArrayBufferView: (_type: string, buffer: ArrayBuffer) => serialize(buffer),
    createSerializableInitializer: (from: object) => serializeForUnpacker(from, 'Handle'),
    createSerializableNonWorkletFunction: serializeFunction,
    createSerializableWorklet: (from: object) => serializeForUnpacker(from, 'Worklet'),
    // Creates a value in the separate JavaScript runtime that runs the animations, and returns a
    // reference to the value.
    createShareable: (_id: number, first: unknown, isNow: boolean, host: unknown) => {
      const unpack = () =>
        (ui.__shareableHostUnpacker as (...args: unknown[]) => unknown)(
          copyToAnimationThread(first),
          copyToAnimationThread(host),
        );
      const handle = new SerializedWorkletValue(unpack, undefined, true);
      handle.original = handle;
      if (isNow) handle.deserialize();
      return handle;
    },
    createCustomSerializable: serialize,
    registerCustomSerializable: () => undefined,
    scheduleOnUI: (worklets: SerializedWorkletValue) =>
      void runLater(() => {
        (worklets.original as SerializedWorkletValue[]).forEach(run);
        ui.__callMicrotasks?.();
      }),
    runOnUISync: (worklet: SerializedWorkletValue) => copyFromAnimationThread(run(worklet)),
    createWorkletRuntime: () => ({}),
    scheduleOnRuntime: () => undefined,
    runOnRuntimeSync: () => undefined,
    scheduleOnRuntimeWithId: (_id: number, worklet: SerializedWorkletValue) =>
      void runLater(() => run(worklet)),
    runOnRuntimeSyncWithId: (_id: number, worklet: SerializedWorkletValue) =>
      copyFromAnimationThread(run(worklet)),
    reportFatalErrorOnJS: (message: string) => report(new Error(message)),
    createSynchronizable: (value: unknown) => ({ __synchronizableRef: true, value }),
    synchronizableGetDirty: (from: { value: unknown }) => copyToAnimationThread(from.value),
    synchronizableGetBlocking: (from: { value: unknown }) => copyToAnimationThread(from.value),
    synchronizableSetBlocking: (to: { value: unknown }, value: unknown) => {
      to.value = copyFromAnimationThread(value);
    },
    synchronizableLock: () => undefined,
    synchronizableUnlock: () => undefined,
    getStaticFeatureFlag: () => false,
    setDynamicFeatureFlag: (name: string, value: boolean) => void flags.set(name, value),
    getUIRuntimeHolder: () => ({}),
    getUISchedulerHolder: () => ({}),
  };
  ui.__workletsModuleProxy = {
    ...host,
    createSerializableLEGACY: serialize,
    scheduleOnRN: callOnReactNative,
    handlePromise: (settle: typeof callOnReactNative, value: unknown) =>
      callOnReactNative(settle as never, [value]),
  };
  /**
   * Passes an event to a worklet (a function that runs in the JavaScript runtime for animations).
   * The worklet runs after all earlier calls.
   */
  const call = (worklet: SerializedWorkletValue, time: number, event: object): void => {
    runLater(() => {
      (worklet.deserialize() as (time: number, event: unknown) => void)(
        time,
        serializeObject(event).deserialize(),
      );
      ui.__callMicrotasks?.();
    });
  };
  return { host, call };
}
