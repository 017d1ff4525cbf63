/*
 * Pins down what decide answers and, above all, the order in which it tries its tests. Each row
 * lays a partial change over a state where all is well and compares the outcome. Many rows break
 * two things at once, so that the result shows which test comes first. The first table runs guards
 * alone, the second adds a needed right.
 */
import { expect, test } from 'vitest';
import { type GuardName, type GuardState, type Right, decide } from './guardDecisions.ts';

/** Signed in at home, all well. */
const atHome: GuardState = {
  loggedIn: true,
  online: true,
  connected: true,
  pending: false,
  hasShc: true,
  initialized: true,
  shcConnected: true,
  owner: true,
  friend: false,
  knowsRights: true,
  migrating: true,
  migrated: true,
};
/**
 * What decide returns when no test applies.
 */
const show = undefined;
const overlay = { overlay: true };
const into = (path: string) => ({ into: path });
const modal = (name: string) => ({ modal: name });

/**
 * These pieces touch one field each, and different ones, so rows can spread several together in
 * whatever order.
 */
const signedOut = { loggedIn: false };
const offline = { online: false };
const noUnit = { hasShc: false };
const pending = { pending: true };
const noStream = { connected: false };

// With pending and noStream both set, shcExclusive gives the overlay, since pending is tested
// before the stream. The same change sends ftuExclusive to /home: hasShc is still true from atHome
// and is tested before pending.
test.each<[GuardName, Partial<GuardState>, unknown]>([
  ['shcExclusive', {}, show],
  ['shcExclusive', { ...signedOut, ...offline }, into('/auth')],
  ['shcExclusive', { ...offline, ...noUnit }, modal('userOffline')],
  ['shcExclusive', { ...noUnit, ...pending }, into('/getStart')],
  ['shcExclusive', { ...pending, ...noStream }, overlay],
  ['shcExclusive', { ...noStream, initialized: false }, modal('backendOffline')],
  ['shcExclusive', { initialized: false, shcConnected: false }, show],
  ['shcOnline', {}, show],
  ['shcOnline', { ...noStream, initialized: false }, modal('backendOffline')],
  ['shcOnline', { initialized: false, shcConnected: false }, { to: '/loading' }],
  ['shcOnline', { shcConnected: false }, modal('shcOffline')],
  ['userExclusive', { initialized: false, shcConnected: false }, show],
  ['userExclusive', { ...signedOut, ...offline }, into('/auth')],
  ['userExclusive', { ...offline, ...pending }, modal('userOffline')],
  ['userExclusive', { ...pending, ...noStream }, overlay],
  ['userExclusive', noStream, modal('backendOffline')],
  ['userExclusive', { ...noStream, ...noUnit }, show],
  ['ftuExclusive', { ...noUnit, ...noStream }, show],
  ['ftuExclusive', { ...signedOut, ...offline }, into('/auth')],
  ['ftuExclusive', offline, modal('userOffline')],
  ['ftuExclusive', { ...pending, ...noStream }, into('/home')],
  ['ftuExclusive', { ...noUnit, ...pending }, overlay],
  ['onlineExclusive', { ...signedOut, ...pending }, show],
  ['onlineExclusive', offline, modal('userOffline')],
  ['guestExclusive', offline, into('/home')],
  ['guestExclusive', { ...signedOut, ...offline }, modal('userOffline')],
  ['guestExclusive', { ...signedOut, ...pending }, show],
  ['migrationExclusive', pending, show],
  ['migrationExclusive', { ...signedOut, owner: false }, into('/auth')],
  ['migrationExclusive', { owner: false, migrating: false }, modal('accessWarning')],
  ['migrationExclusive', { migrating: false, ...offline }, into('/home')],
  ['migrationExclusive', { migrated: false, ...offline }, modal('userOffline')],
  ['migratedExclusive', { ...signedOut, owner: false }, into('/auth')],
  ['migratedExclusive', { owner: false, migrated: false }, modal('accessWarning')],
  ['migratedExclusive', { migrated: false, ...offline }, into('/home')],
  ['migratedExclusive', { migrating: false }, show],
])('%s with %o', (guard, change, outcome) => {
  // The change is spread last, so it overrides atHome.
  expect(decide(guard, { ...atHome, ...change })).toEqual(outcome);
});

/**
 * knowsRights stays true from atHome, so the right counts as missing for certain.
 */
const guest = { owner: false };
const configuring = { owner: false, friend: true };
/**
 * While rights are unknown they count as given, so the screen shows even though owner is false.
 */
const unknown = { owner: false, knowsRights: false };
const lacks = (right: Right) => ({ lacks: right });

// The guard's own tests run before those of the right: a guest without the stream gets
// backendOffline, not the missing right. A missing unit leads to /getStart even while rights are
// unknown, because that test doesn't look at knowsRights.
test.each<[GuardName, Right, Partial<GuardState>, unknown]>([
  ['userExclusive', 'owner', {}, show],
  ['userExclusive', 'owner', configuring, lacks('owner')],
  ['userExclusive', 'configure', configuring, show],
  ['userExclusive', 'configure', guest, lacks('configure')],
  ['userExclusive', 'configure', { ...guest, ...noStream }, modal('backendOffline')],
  ['userExclusive', 'owner', unknown, show],
  ['userExclusive', 'owner', { ...unknown, ...noUnit }, into('/getStart')],
  ['rightExclusive', 'owner', { ...unknown, ...noUnit, ...signedOut }, into('/auth')],
])('%s that needs "%s" with %o', (guard, needs, change, outcome) => {
  expect(decide(guard, { ...atHome, ...change }, needs)).toEqual(outcome);
});
