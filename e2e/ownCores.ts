/**
 * Keeps each worker, with its browsers, on two cores. A journey whose threads move among all of them costs half as much
 * again. Where there is no `taskset` they go on moving.
 */
import { spawnSync } from 'node:child_process'
import { availableParallelism } from 'node:os'

const CORES = 2
const worker = process.env.TEST_PARALLEL_INDEX

if (worker) {
  const first = (CORES * Number(worker)) % (availableParallelism() - (CORES - 1))
  spawnSync('taskset', ['-acp', `${first}-${first + CORES - 1}`, `${process.pid}`])
}
