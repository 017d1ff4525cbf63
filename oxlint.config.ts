import { defineConfig, type OxlintOverride } from 'oxlint';

/** The floors of `src`, from the ground up. A folder may use what stands below it, and its neighbours on one floor. */
const floors = [
  ['config', 'styles'],
  ['records'],
  ['log', 'phone', 'history', 'text'],
  ['data'],
  ['signIn'],
  ['ui'],
  ['plugins'],
  ['categories', 'messages'],
  ['rules'],
  ['tiles', 'cameras'],
  ['reports'],
  ['ruleEditor', 'templates'],
  ['devices'],
  ['home'],
  ['household'],
  ['settings'],
  ['setup', 'inclusion'],
  ['pluginApi'],
  ['load'],
  ['shell'],
  ['gallery'],
];

const downwardsOnly = floors.slice(0, -1).map((folders, floor): OxlintOverride => ({
  files: folders.map((folder) => `src/${folder}/**`),
  // A test may look at its module from above.
  excludeFiles: ['**/*.test.ts', '**/*.test.tsx'],
  rules: {
    'no-restricted-imports': [
      'error',
      {
        patterns: [
          {
            group: floors
              .slice(floor + 1)
              .flat()
              .map((folder) => `../**/${folder}/**`),
            message: 'This stands on a higher floor: see ARCHITECTURE.md.',
          },
        ],
      },
    ],
  },
}));

export default defineConfig({
  plugins: ['typescript', 'import', 'react', 'unicorn'],
  categories: { correctness: 'error' },
  options: { typeAware: true },
  rules: {
    'import/no-cycle': 'error',
    'typescript/no-floating-promises': 'error',
    'typescript/no-misused-promises': 'off',
    'react/no-unsafe': 'off',
    'typescript/unbound-method': 'off',
    'typescript/restrict-template-expressions': 'off',
    'typescript/no-base-to-string': 'off',
    'typescript/await-thenable': 'error',
    'typescript/no-explicit-any': 'off',
    'unicorn/no-thenable': 'off',
    'no-console': 'off',
    'unicorn/no-useless-spread': 'off',
    'typescript/no-redundant-type-constituents': 'off',
  },
  overrides: [
    ...downwardsOnly,
    // The illustrations' pages call what their shared scripts declare.
    { files: ['public/**'], rules: { 'no-unused-vars': 'off' } },
  ],
  ignorePatterns: ['dist', 'node_modules'],
});
