import vm from 'node:vm';
import { now, setImmediate, setTimeout } from './node';
import type { Screen } from './screen';
import type { View } from './View';

/*
 * Reanimated's JavaScript runtime, in which animations and gestures run on a phone. Values are
 * copied between the runtimes as the native library copies them, so a worklet sees only what it
 * would see on a phone.
 */

type Unpack = (value: object, kind: string) => unknown;

interface UiRuntime {
  Object: ObjectConstructor;
  Array: ArrayConstructor;
  Map: MapConstructor;
  Set: SetConstructor;
  __valueUnpacker: Unpack;
  __remoteFunctionUnpacker: (name: string) => object;
  __callMicrotasks?: () => void;
  [name: string]: unknown;
}

/** A value that is passed to Reanimated's runtime. */
export class Crossing {
  readonly __serializableRef = true;
  private kept: unknown;
  private isKept = false;

  constructor(
    private readonly create: () => unknown,
    /** The original value in React Native's runtime. */
    public original: unknown,
    private readonly isCacheable = false,
  ) {}

  arrive(): unknown {
    if (this.isKept) return this.kept;
    const value = this.create();
    if (this.isCacheable) {
      this.kept = value;
      this.isKept = true;
    }
    return value;
  }
}

const arrive = (value: unknown): unknown => (value instanceof Crossing ? value.arrive() : value);

/** Copies plain data from Reanimated's runtime to React Native's. */
function comeBack(value: unknown): unknown {
  if (value instanceof Crossing) return value.original === value ? value : comeBack(value.original);
  if (Array.isArray(value)) return Array.from(value, comeBack);
  if (value && typeof value === 'object' && !('__workletHash' in value)) {
    return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, comeBack(item)]));
  }
  return value;
}

interface WorkletOptions {
  report: (error: unknown) => void;
  screen: Pick<Screen, 'animate' | 'command' | 'frameOf'>;
}

export function createWorklets({ report, screen }: WorkletOptions) {
  const ui = vm.createContext({}) as unknown as UiRuntime;
  vm.runInContext('globalThis.global = globalThis', ui as never);
  ui.Object = vm.runInContext('Object', ui as never);
  ui.Array = vm.runInContext('Array', ui as never);
  ui.Map = vm.runInContext('Map', ui as never);
  ui.Set = vm.runInContext('Set', ui as never);
  const flags = new Map<string, boolean>();

  const crossing = (value: unknown) => new Crossing(() => value, value);
  const entriesOf = (from: object): [string, unknown][] => Object.entries(from);
  const serializeObject = (from: object, isLasting = false) =>
    new Crossing(
      () => {
        const made = new ui.Object() as Record<string, unknown>;
        for (const [key, item] of entriesOf(from)) made[key] = arrive(item);
        return made;
      },
      from,
      isLasting,
    );
  const serializeArray = (from: unknown[], isLasting = false) =>
    new Crossing(() => ui.Array.from(from.map(arrive)), from, isLasting);
  const unpacked = (from: object, kind: string) =>
    new Crossing(
      () => ui.__valueUnpacker(serializeObject(from).arrive() as object, kind),
      from,
      true,
    );

  /** React Native's functions, by the objects that represent them in Reanimated's runtime. */
  const functions = new WeakMap<object, (...args: unknown[]) => unknown>();
  const serializeFunction = (call: (...args: unknown[]) => unknown) =>
    new Crossing(
      () => {
        const guard = ui.__remoteFunctionUnpacker(call.name);
        functions.set(guard, call);
        return guard;
      },
      call,
      true,
    );

  const run = (worklet: Crossing): unknown => (worklet.arrive() as () => unknown)();
  const later = (work: () => void) =>
    setImmediate(() => {
      try {
        work();
      } catch (error) {
        report(error);
      }
    });

  // The globals that the native library adds to Reanimated's runtime.
  let frame: ((time: number) => void)[] = [];
  const toRn = (target: (...args: unknown[]) => unknown, args?: unknown) => {
    const values = (comeBack(args) as unknown[] | undefined) ?? [];
    later(() => (functions.get(target) ?? target)(...values));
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
    _createSerializableString: crossing,
    _createSerializableNumber: crossing,
    _createSerializableBoolean: crossing,
    _createSerializableBigInt: crossing,
    _createSerializableUndefined: () => crossing(undefined),
    _createSerializableNull: () => crossing(null),
    _createSerializableArray: (value: unknown[]) => crossing(value),
    _createSerializableHostObject: crossing,
    _createSerializableSynchronizable: crossing,
    _scheduleTimeoutCallback: (delay: number, id: number) =>
      setTimeout(() => later(() => (ui.__runTimeoutCallback as (id: number) => void)?.(id)), delay),
    __nativeRequestAnimationFrame: (call: (time: number) => void) => {
      if (frame.push(call) === 1) {
        setTimeout(() => {
          const calls = frame;
          frame = [];
          later(() => {
            const time = now();
            ui.__frameTimestamp = time;
            calls.forEach((each) => each(time));
            ui.__callMicrotasks?.();
            ui.__frameTimestamp = undefined;
          });
        }, 16);
      }
    },
    // The globals that Reanimated adds.
    _updateProps: (changes: { shadowNodeWrapper: { tag: number }; updates: object }[]) =>
      changes.forEach(({ shadowNodeWrapper, updates }) =>
        screen.animate(shadowNodeWrapper.tag, comeBack(updates) as Record<string, unknown>),
      ),
    _maybeFlushUIUpdatesQueue: () => undefined,
    _setGestureState: () => undefined,
    _measure: (view: View) => {
      const { x, y, width, height } = screen.frameOf(view);
      return serializeObject({ x, y, width, height, pageX: x, pageY: y }).arrive();
    },
    _dispatchCommand: (view: View, name: string, args: unknown[]) =>
      screen.command(view, name, comeBack(args) as unknown[]),
    _obtainProp: () => undefined,
    _notifyAboutProgress: () => undefined,
    _notifyAboutEnd: () => undefined,
  });

  const host = {
    /**
     * Runs the library's setup code first. Each piece consists of its code, its location and its
     * source map.
     */
    loadUnpackers: (...pieces: string[]) =>
      pieces.forEach((code, i) => i % 3 === 0 && vm.runInContext(`(${code})()`, ui as never)),
    createSerializableString: crossing,
    createSerializableNumber: crossing,
    createSerializableBoolean: crossing,
    createSerializableBigInt: crossing,
    createSerializableUndefined: () => crossing(undefined),
    createSerializableNull: () => crossing(null),
    createSerializableHostObject: crossing,
    createSerializableTurboModuleLike: (props: object) => serializeObject(props),
    createSerializableObject: serializeObject,
    createSerializableArray: serializeArray,
    createSerializableMap: (keys: unknown[], values: unknown[]) =>
      new Crossing(() => new ui.Map(keys.map((key, i) => [arrive(key), arrive(values[i])])), keys),
    createSerializableSet: (values: unknown[]) =>
      new Crossing(() => new ui.Set(values.map(arrive)), values),
    createSerializableError: (name: string, message: string) =>
      crossing(Object.assign(new Error(message), { name })),
    createSerializableRegExp: (pattern: string, flags: string) =>
      crossing(new RegExp(pattern, flags)),
    createSerializableArrayBuffer: crossing,
    createSerializableArrayBufferView: (_type: string, buffer: ArrayBuffer) => crossing(buffer),
    createSerializableInitializer: (from: object) => unpacked(from, 'Handle'),
    createSerializableNonWorkletFunction: serializeFunction,
    createSerializableWorklet: (from: object) => unpacked(from, 'Worklet'),
    // Creates a value in Reanimated's runtime and returns a handle for it.
    createShareable: (_id: number, first: unknown, isNow: boolean, host: unknown) => {
      const unpack = () =>
        (ui.__shareableHostUnpacker as (...args: unknown[]) => unknown)(
          arrive(first),
          arrive(host),
        );
      const handle = new Crossing(unpack, undefined, true);
      handle.original = handle;
      if (isNow) handle.arrive();
      return handle;
    },
    createCustomSerializable: crossing,
    registerCustomSerializable: () => undefined,
    scheduleOnUI: (worklets: Crossing) =>
      void later(() => {
        (worklets.original as Crossing[]).forEach(run);
        ui.__callMicrotasks?.();
      }),
    runOnUISync: (worklet: Crossing) => comeBack(run(worklet)),
    createWorkletRuntime: () => ({}),
    scheduleOnRuntime: () => undefined,
    runOnRuntimeSync: () => undefined,
    scheduleOnRuntimeWithId: (_id: number, worklet: Crossing) => void later(() => run(worklet)),
    runOnRuntimeSyncWithId: (_id: number, worklet: Crossing) => comeBack(run(worklet)),
    reportFatalErrorOnJS: (message: string) => report(new Error(message)),
    createSynchronizable: (value: unknown) => ({ __synchronizableRef: true, value }),
    synchronizableGetDirty: (from: { value: unknown }) => arrive(from.value),
    synchronizableGetBlocking: (from: { value: unknown }) => arrive(from.value),
    synchronizableSetBlocking: (to: { value: unknown }, value: unknown) => {
      to.value = comeBack(value);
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
    createSerializableLEGACY: crossing,
    scheduleOnRN: toRn,
    handlePromise: (settle: typeof toRn, value: unknown) => toRn(settle as never, [value]),
  };
  /** Calls a worklet with an event, after all earlier calls have finished. */
  const call = (worklet: Crossing, time: number, event: object): void => {
    later(() => {
      (worklet.arrive() as (time: number, event: unknown) => void)(
        time,
        serializeObject(event).arrive(),
      );
      ui.__callMicrotasks?.();
    });
  };
  return { host, call };
}
