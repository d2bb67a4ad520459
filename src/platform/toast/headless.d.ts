declare module '@backpackapp-io/react-native-toast/lib/commonjs/headless' {
  export * from '@backpackapp-io/react-native-toast/lib/typescript/headless';
}
