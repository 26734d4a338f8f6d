/*
 * Builds the sandbox's fault knowledge: tags in categories, the layouts of entries, the entries
 * themselves and the brands to browse by. The data starts from `categories`, whose number trees
 * `asTags` turns into `knowledgeTags` with long text ids. `hierarchyOf` then searches those tags
 * by name, and both `createKnowledge` and `brand` get tag ids through it, so `knowledgeTags` has
 * to be filled before either runs. Tags and brands are made once on load, the entries anew with
 * each call of `createKnowledge`.
 */
import type { BrandNode, KnowledgeEntry, KnowledgeFile, TagNode, TemplateLayout } from '@/common/api'
import { flattenTreeToList } from '@/common/utils/tree'
import { ownFiles } from '../paths'
import { alarms, type Alarm } from './alarms'
import { repairTypes, tags, tree, type TreeNode } from './lookups'

/** The categories of tags: root id, name and tree. Ids have 18 digits, more than a number holds. */
const categories: [rootId: bigint, name: string, nodes: TreeNode[]][] = [
  [410112915195038474n, '数控系统', tags.数控系统.children!],
  [410999019226008330n, '故障类型', repairTypes],
  [410112915195300618n, '设备厂家', tags.设备厂家.children!],
  [410112915195169546n, 'PLC', tree({ 启衡数控: 'QP-10 QP-30', 汇岑自动化: 'HC-S7 HC-S9' }, 701)],
  [410112915195235082n, '伺服系统', tree({ 启衡数控: 'QS-20 QS-55', 迈澜驱动: 'ML-A5 ML-A7' }, 721)],
  [410112915211815690n, '变频器', tree({ 迈澜驱动: 'ML-V20', 汇岑自动化: 'HC-G120' }, 741)],
  [411137004730845962n, '机器人', tree({ 织焰机器人: 'ZY-6 ZY-20', 擎岳起重: 'QY-R1' }, 761)],
]

/**
 * Matched by name, not by id, so a hot word marks a tag in whichever category holds it: 启衡数控 is
 * suggested under 数控系统, PLC and 伺服系统 alike.
 */
const hotWords = ['启衡数控', 'QH-20T', '刀库卡刀', '伺服驱动器报警', '主轴过热', 'ML-A5', 'ZY-6']
/**
 * Spreading the hot words in keeps the rule that a suggested tag is popular too.
 */
const popular = [
  ...hotWords,
  '岭拓数控',
  '曜枢控制',
  '编码器报警',
  '衡驭机床',
  'QP-10',
  'HC-S7',
  'ML-V20',
  'ZY-20',
]

/**
 * Adds the category's root id, not the parent's, to the small number of a node at every depth: 602
 * below 410112915195038474 becomes 410112915195039076. The sum must stay a bigint until it is
 * text, or its last digits would be rounded. Leaves keep `children` undefined instead of an empty
 * list.
 */
function asTags(nodes: TreeNode[], rootId: bigint): TagNode[] {
  return nodes.map(({ id, name, children }) => ({
    id: String(rootId + BigInt(id)),
    name,
    suggest: hotWords.includes(name),
    popular: popular.includes(name),
    children: children && asTags(children, rootId),
  }))
}

export const knowledgeTags: TagNode[] = categories.map(([rootId, name, nodes]) => ({
  id: String(rootId),
  name,
  children: asTags(nodes, rootId),
}))

/** The ids of a tag and of those above it, for the first category that has the name. */
function hierarchyOf(name: string) {
  const find = (nodes: TagNode[]): string[] | undefined => {
    for (const node of nodes) {
      // An empty list is truthy, so `[]` reports a match while `undefined` says that this branch
      // lacks the name. Each level then puts its own id in front: QH-20T yields the ids of 数控系统,
      // 启衡数控 and QH-20T, in that order.
      const below = node.name === name ? [] : find(node.children ?? [])
      if (below) return [node.id, ...below]
    }
    return undefined
  }
  // An unknown name gives an empty list and no error, so a misspelt tag simply adds no ids.
  return find(knowledgeTags) ?? []
}

const picture = (group: string, name: string): KnowledgeFile => ({
  name: `${name}.svg`,
  viewPath: `${ownFiles}pictures/${group}/${name}.svg`,
  fileType: 'svg',
})

/**
 * The path needs the name encoded, since it can hold blanks and Chinese characters; `name` stays
 * readable. Dots inside it are allowed: QH-20T 点检表.2026版 as docx ends in `.2026版.docx`, so the
 * type is what follows the last dot.
 */
const document = (name: string, fileType: string): KnowledgeFile => ({
  name: `${name}.${fileType}`,
  viewPath: `${ownFiles}documents/${encodeURIComponent(name)}.${fileType}`,
  fileType,
})

/**
 * Keyed by the `template_id` of an entry, and each `name` is the property of the entry that holds
 * the value, so renaming one means renaming the other. A layout may list what an entry lacks: no
 * alarm here sets `videos`.
 */
export const templates: Record<string, TemplateLayout> = {
  alarm: {
    position1: [{ name: 'alarm_no', desc: '故障代码', type: 'text' }],
    position2: [
      { name: 'description', desc: '故障描述', type: 'text' },
      { name: 'remedy', desc: '处理', type: 'richtext' },
    ],
    fields: [
      { name: 'tags', desc: '标签', type: 'tags' },
      { name: 'description', desc: '故障描述', type: 'text' },
      { name: 'reaction', desc: '系统反应', type: 'text' },
      { name: 'cause', desc: '故障原因', type: 'text' },
      { name: 'remedy', desc: '处理', type: 'richtext' },
      { name: 'pictures', desc: '图片', type: 'image' },
      { name: 'videos', desc: '视频', type: 'video' },
      { name: 'files', desc: '附件', type: 'attachment' },
    ],
  },
  experience: {
    position1: [{ name: 'title', desc: '标题', type: 'text' }],
    position2: [{ name: 'content', desc: '内容', type: 'richtext' }],
    fields: [
      { name: 'author', desc: '作者', type: 'text' },
      { name: 'content', desc: '内容', type: 'richtext' },
      { name: 'files', desc: '附件', type: 'attachment' },
    ],
  },
  /** Nothing but files. */
  manual: {
    position1: [],
    position2: [{ name: 'files', desc: '资料', type: 'attachment' }],
    fields: [{ name: 'files', desc: '资料', type: 'attachment' }],
  },
}

/** An entry with the ids of all tags above its own, which queries ask for. */
export interface StoredEntry {
  entry: KnowledgeEntry
  /**
   * Root first for each tag, and the lists of several tags are joined without dropping repeats.
   * QH-20T with 编码器报警 makes three ids each, six in all.
   */
  tagIds: string[]
}

/** An entry without its id. */
interface Fields {
  template_id: string
  tags?: KnowledgeEntry['tags']
  [property: string]: unknown
}

/**
 * An entry's id is this plus its position, so a new alarm shifts the ids of all entries behind it.
 * As plain numbers, neighbours of this size would round to the same value.
 */
const firstId = 520330187402641408n

const remedyOf = ({ remedy }: Alarm) => `<ol>${remedy.map(step => `<li>${step}</li>`).join('')}</ol>`

/**
 * Tags come from the alarm's models and its fault type, which must be spelt as in the lookups to
 * be found. Pictures depend on the fault type and files on the code; the others get empty lists,
 * not missing ones.
 */
function alarmEntry(alarm: Alarm): Fields {
  const { code, text, reaction, cause, models, faultType } = alarm
  return {
    template_id: 'alarm',
    alarm_no: code,
    description: text,
    reaction,
    cause,
    remedy: remedyOf(alarm),
    tags: [...models, faultType],
    pictures:
      faultType === '刀库卡刀' ? [picture('devices', 'lathe'), picture('devices', 'machining-centre')] : [],
    files:
      code === '4005'
        ? [
            document(`${models[0]} 维修手册`, 'pdf'),
            picture('schematics', 'measuring'),
            picture('schematics', 'oiling'),
          ]
        : [],
  }
}

/**
 * Between them these cover the shapes a reader of entries has to cope with: tags as objects, as
 * bare names or null, a title that is a number, and a `template_id` without a layout in
 * `templates`.
 */
const others: Fields[] = [
  {
    template_id: 'experience',
    title: '伺服电机更换后如何校准零点',
    author: '周启明',
    content: `<p>更换 <b>QH-20T</b> 的伺服电机后，参考点会偏移。按下表设定：</p>
      <table><tr><th>参数</th><th>车床</th><th>加工中心</th><th>说明</th></tr>
      <tr><td>P1815</td><td>4</td><td>4</td><td>零点丢失标志</td></tr>
      <tr><td>P1850</td><td>0</td><td>按实测填写</td><td>栅格偏移量</td></tr></table>
      <p>校准后先低速试运行。</p><p><img src="${ownFiles}pictures/schematics/measuring.svg"></p>`,
    tags: [{ text: 'QH-20T' }, { text: '编码器报警' }],
  },
  {
    template_id: 'manual',
    tags: ['QH-20T'],
    files: [
      document('QH-20T 参数说明书', 'pdf'),
      document('QH-20T 点检表.2026版', 'docx'),
      picture('devices', 'lathe'),
    ],
  },
  // Somebody has pasted a web page, and the import has left gaps.
  {
    template_id: 'experience',
    title: 4012,
    author: null,
    content: `<h2 onclick="document.title='!'">X轴抖动</h2><style>.page{display:none}</style><script>document.title='!'</script>
      <img src="https://invalid.invalid/x.png" onerror="document.title='!'"><p style="position:fixed;inset:0">先查导轨润滑</p>
      <a href="javascript:document.title='!'">脚本</a> <a href="https://www.example.com/">参考资料</a>
      <img src="//invalid.invalid/rail.png" alt="导轨">`,
    tags: null,
    files: null,
  } as unknown as Fields,
  { template_id: 'removed', alarm_no: 'QH-20T 黑屏', remedy: '断电重启 < 5 分钟后再试', tags: ['QH-20T'] },
]

/**
 * `id` follows the spread so that no field can override it. The copy is shallow: the lists inside
 * `others` are shared by the results of all calls, so replace them rather than change them in
 * place.
 */
export const createKnowledge = () =>
  [...alarms.map(alarmEntry), ...others].map((fields, index): StoredEntry => ({
    entry: { ...fields, id: String(firstId + BigInt(index)) },
    tagIds: (fields.tags ?? []).map(tag => (typeof tag === 'string' ? tag : tag.text)).flatMap(hierarchyOf),
  }))

const idOf = (name: string) => hierarchyOf(name).at(-1)
/**
 * Takes the first category that knows the name. 启衡数控 therefore gets its id from 数控系统, even though
 * PLC and 伺服系统 have it too.
 */
const brand = (name: string): BrandNode => ({
  id: idOf(name)!,
  name,
  tag_id: idOf(name),
  icon: `${ownFiles}pictures/brands/${encodeURIComponent(name)}.svg`,
})

/** Tabs, groups and brands. The tab of the makers bears another id than the root of their tags. */
export const brands: BrandNode[] = [
  {
    id: 1,
    name: '数控系统',
    tag_id: '410112915195038474',
    children: [
      { id: 11, name: '国产系统', children: ['启衡数控', '岭拓数控', '曜枢控制'].map(brand) },
      { id: 12, name: '进口系统' },
      {
        id: 13,
        name: '车床系统',
        children: ['QH-20T', 'LT-28T', 'YS-800'].map(name => ({ ...brand(name), icon: undefined })),
      },
    ],
  },
  {
    id: 2,
    name: '设备厂家',
    tag_id: '418103278409091850',
    children: flattenTreeToList(tags.设备厂家.children!)
      .filter(({ children }) => children && !children[0].children)
      .map(({ id, name, children }) => ({ id, name, children: children!.map(maker => brand(maker.name)) })),
  },
  ...['PLC', '伺服系统', '变频器', '机器人'].map((name, index): BrandNode => {
    // The name must be one from `categories`, otherwise `root` is undefined and loading fails
    // here.
    const root = knowledgeTags.find(tag => tag.name === name)!
    // Tab ids go on from the two fixed tabs, 3 to 6, and their groups run from 30 to 33. The
    // brands' ids are overwritten with those of this category's own tags, because `brand` might
    // have found the same maker in an earlier one.
    return {
      id: 3 + index,
      name,
      tag_id: root.id,
      children: [
        {
          id: 30 + index,
          name: '全部品牌',
          children: root.children!.map(tag => ({ ...brand(tag.name), id: tag.id, tag_id: tag.id })),
        },
      ],
    }
  }),
]
