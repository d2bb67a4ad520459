const { transformIgnorePatterns } = require('jest-expo/jest-preset');

const shared = {
  // These libraries are published as ES modules, so Jest must transform them.
  transformIgnorePatterns: transformIgnorePatterns.map((pattern) =>
    pattern.replace('(?!(', '(?!(jose|franc-min|trigram-utils|n-gram|collapse-white-space|'),
  ),
  setupFiles: ['<rootDir>/scripts/jest/setup.ts'],
  setupFilesAfterEnv: ['<rootDir>/scripts/jest/expectedLogs.ts'],
  moduleNameMapper: {
    '^@/platform/database$': '<rootDir>/src/platform/database/testing',
    // Load all dictionaries at once, as on a phone.
    '^@/locales$': '<rootDir>/src/locales/index.ts',
    '^@/(.*)$': '<rootDir>/src/$1',
  },
  modulePathIgnorePatterns: [
    '<rootDir>/dist',
    '<rootDir>/android',
    '<rootDir>/ios',
    '<rootDir>/.cache',
  ],
};

/**
 * Tests without components use the web preset, which starts faster. Component tests use the iOS
 * preset.
 */
module.exports = {
  // Long enough for a busy or slow machine. Speed is measured in `bench/`.
  testTimeout: 60_000,
  projects: [
    {
      ...shared,
      displayName: 'logic',
      preset: 'jest-expo/web',
      testMatch: ['<rootDir>/{src,scripts}/**/*.test.ts'],
    },
    {
      ...shared,
      displayName: 'components',
      preset: 'jest-expo/ios',
      setupFiles: [...shared.setupFiles, '<rootDir>/scripts/jest/nativeMocks.ts'],
      setupFilesAfterEnv: [...shared.setupFilesAfterEnv, '<rootDir>/scripts/jest/asyncTimeout.ts'],
      resolver: 'react-native-worklets/jest/resolver',
      testMatch: ['<rootDir>/src/**/*.test.tsx'],
    },
    {
      displayName: 'backend',
      testEnvironment: 'node',
      transform: { '\\.[jt]sx?$': ['babel-jest', { presets: ['babel-preset-expo'] }] },
      transformIgnorePatterns: ['/node_modules/(?!jose/)'],
      moduleNameMapper: { '^@/(.*)$': '<rootDir>/src/$1' },
      testMatch: ['<rootDir>/backend/**/*.test.ts'],
    },
  ],
};
