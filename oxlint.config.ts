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

/** The rooms of the fullest folders, in the same way. What joins those of the rules stands above them, in none. */
const rooms: Record<string, string[][]> = {
  data: [['stores'], ['transport'], ['storage'], ['events', 'usage'], ['domain'], ['homeStores']],
  rules: [['model'], ['offer'], ['stored', 'readyMade']],
  ruleEditor: [['steps'], ['rule'], ['lists']],
  settings: [['people', 'rooms', 'unit'], ['account']],
};

/** Refused to everything above `data`, but for the functions that look at what is stored when the answer gets lost. */
const bareWrites = {
  group: ['**/data/transport/homeOperations.ts', '**/data/transport/accountOperations.ts'],
  importNamePattern: [
    '^(post|put|delete)(Device|Capability|Location|Scenario)$',
    '^(provision|activate|deActivate|remove)Product$|^updateSHC',
    '^(create|update|delete)Friend$',
  ].join('|'),
  message:
    'Nobody would notice if the answer got lost. Call `changeRecord`, or the function that sends this through ' +
    '`assure` or `removeRecord`, such as `removeLocation`: see ARCHITECTURE.md.',
};

const noImportsOf = (group: string[]) => ({
  'no-restricted-imports': [
    'error',
    { patterns: [{ group, message: 'This stands on a higher floor: see ARCHITECTURE.md.' }, bareWrites] },
  ],
});
// A test may look at its module from above.
const excludeFiles = ['**/*.test.ts', '**/*.test.tsx'];

const downwardsOnly = floors.flatMap((folders, floor): OxlintOverride[] => {
  const above = floors
    .slice(floor + 1)
    .flat()
    .map((folder) => `../**/${folder}/**`);
  const inRooms = folders.flatMap((folder) =>
    (rooms[folder] ?? []).flatMap((names, height, all) =>
      names.map((name) => {
        // Neighbours don't know each other either.
        const others = all
          .slice(height)
          .flat()
          .filter((other) => other !== name);
        const group = [...above, ...others.map((other) => `../${other}/**`)];
        return { files: [`src/${folder}/${name}/**`], excludeFiles, rules: noImportsOf(group) };
      }),
    ),
  );
  const inFolders = {
    files: folders.map((folder) => `src/${folder}/**`),
    excludeFiles,
    rules: noImportsOf(above),
  };
  return [inFolders, ...inRooms] as OxlintOverride[];
});

export default defineConfig({
  plugins: ['typescript', 'import', 'react', 'unicorn', 'oxc'],
  categories: { correctness: 'error' },
  options: { typeAware: true },
  rules: {
    'import/no-cycle': 'error',
    'typescript/no-floating-promises': 'error',
    'typescript/no-misused-promises': 'off',
    'react/no-unsafe': 'off',
    'react/rules-of-hooks': 'error',
    // Records are never changed where they stand, and neither is their order.
    'unicorn/no-array-reverse': ['error', { allowExpressionStatement: false }],
    'unicorn/no-array-sort': ['error', { allowExpressionStatement: false }],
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
