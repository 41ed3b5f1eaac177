import type { CognitiveMapResult } from '@common/service/cognitiveMap'
import { seededRandom } from '../../service/map/meaning'
import type { TestService } from '../support/service'

export const SUBJECTS = [
  'coffee espresso roast beans grinder filter aroma barista kettle crema',
  'running marathon pace shoes interval stretch knee trail sprint stamina',
  'garden roses compost seedling tomato soil prune mulch basil weeds',
  'piano chord melody sonata rhythm scales pedal tempo concert harmony',
  '旅行 机票 酒店 护照 行李 海边 火车 签证 风景 地图',
  '投资 基金 股票 利率 风险 收益 债券 市场 估值 分红',
  '孩子 学校 作业 老师 绘本 玩具 家长 考试 同学 操场',
].map((words) => words.split(' '))
const EVERYDAY = 'morning idea friend weekend plan 周末 朋友 计划 想法 早上'.split(' ')

/** Untagged memos; memo n is on subject n modulo their number, and a day younger than memo n - 5. */
export function memosOnSubjects(count: number) {
  const random = seededRandom()
  const some = (words: string[], length: number) =>
    Array.from({ length }, () => words[Math.floor(random() * words.length)])
  return Array.from({ length: count }, (_, index) => ({
    content: `<p>${[...some(SUBJECTS[index % SUBJECTS.length]!, 4), ...some(EVERYDAY, 2)].join(', ')} ${index}</p>`,
    created_at: new Date(Date.UTC(2024, 0, 1) + (index * 86_400_000) / 5).toISOString(),
  }))
}

/** Asks for a map, and answers how that ended. */
export async function computeMap(service: TestService, email: string): Promise<CognitiveMapResult> {
  const { access_token } = await service.signIn(email)
  await service.call('POST', '/api/v1/contour/compute', { force: false }, access_token)
  for (;;) {
    const { data } = await service.call<CognitiveMapResult>('GET', '/api/v1/contour', {}, access_token)
    if (data.can_update || data.status === 'completed') return data
    await new Promise((resolve) => setTimeout(resolve, 100))
  }
}
