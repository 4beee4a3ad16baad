/*
 * Gathers the route tables of the page areas that have a routes.ts and flattens them into one list
 * of key and route pairs.
 */
import { existsSync, readdirSync } from 'node:fs'
import type { Route } from '../src/platform/pages'

/** The app's route table; its pages aren't loaded. */
const areas = readdirSync('src/pages').filter((area) => existsSync(`src/pages/${area}/routes.ts`))
const tables = await Promise.all(
  areas.map(async (area) => (await import(`../src/pages/${area}/routes.ts`)).default as Record<string, Route>),
)

export const routes = tables.flatMap((table) => Object.entries(table))
