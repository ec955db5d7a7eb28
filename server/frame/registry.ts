import type { AccountHooks, Chart, Compute, Route } from './call.ts'
import type { Review } from './reviews.ts'
import { loadModules, moduleNames } from './modules.ts'

const folder = (name: string) => new URL(`../${name}/`, import.meta.url)

interface Area extends AccountHooks {
  routes: Route[]
  reviews?: Review[]
}

/** Each file of server/rest is an area with its routes. */
export async function loadAreas(): Promise<({ name: string } & Area)[]> {
  const areas = await loadModules<Area>(folder('rest'))
  return areas.map(([name, area]) => ({ name, ...area }))
}

export const computeTypes = (): string[] => moduleNames(folder('compute'))

export interface ChartName {
  /** A file of server/compute, or the path of a route that computes. */
  type: string
  /** Of the route. */
  area?: string
}

const loaded = new Map<string, Promise<Chart>>()

export function loadChart(name: ChartName): Promise<Chart> {
  const chart = loaded.get(name.type) ?? importChart(name)
  loaded.set(name.type, chart)
  return chart
}

async function importChart({ type, area }: ChartName): Promise<Chart> {
  if (area) {
    const { routes } = (await import(new URL(`${area}.ts`, folder('rest')).href)) as Area
    return routes.find(({ path }) => path === type)!.compute!
  }
  const { compute } = (await import(new URL(`${type}.ts`, folder('compute')).href)) as { compute: Compute }
  return (question) => compute(question.body, question)
}

export async function allCharts(): Promise<ChartName[]> {
  const areas = await loadAreas()
  const paths = areas.flatMap(({ name, routes }) =>
    routes.filter(({ compute }) => compute).map(({ path }) => ({ type: path, area: name })),
  )
  return [...computeTypes().map((type) => ({ type })), ...paths]
}
