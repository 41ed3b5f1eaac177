import { createRouter, createWebHashHistory, type RouteRecordRaw, type Router } from 'vue-router'
import { features } from '../features'

/** All routes come from features; the shell's own are in `web/shell/feature.ts`. */
const routes: RouteRecordRaw[] = [
  { path: '/', redirect: (to) => ({ path: '/mine', query: to.query, hash: to.hash }) },
  ...features.flatMap((feature) => feature.routes ?? []),
]

export const createPageRouter = (): Router => createRouter({ history: createWebHashHistory(), routes })
