import { get, post, quiet, type Id, type PageResult, type Paging } from '../operation'

/** A tag and the tree below it. Ids have 18 digits, more than a number holds: they are text. */
export interface TagNode {
  id: string
  name: string
  parentId?: string
  children?: TagNode[]
  /** Offered as a hot word. */
  suggest?: boolean
  /** Among the first recent tags. */
  popular?: boolean
}

export interface KnowledgeFile {
  name: string
  viewPath: string
  fileType?: string
}

/** A search hit. Its template says which further properties it has: text, or files. */
export interface KnowledgeEntry {
  id: string
  template_id: string
  tags?: (string | { text: string })[]
  [property: string]: unknown
}

export interface TemplateField {
  /** The property of the entry that holds the value. */
  name: string
  /** Its label. */
  desc: string
  /** "video", "image", "attachment", "richtext"; anything else is text. */
  type: string
}

export interface TemplateLayout {
  /** Candidates for the name of an entry, the best one first. */
  position1: TemplateField[]
  /** Candidates for the body of its card. */
  position2: TemplateField[]
  /** Rows of its detail page. */
  fields: TemplateField[]
}

export interface KnowledgeQuery extends Paging {
  /** In the server's search syntax. */
  keywords: string
  /** As typed. */
  rawKeywords?: string
  tagIds?: string[] | ''
}

/** The brand tree: tabs, groups, brands. */
export interface BrandNode {
  id: Id
  name: string
  tag_id?: string
  icon?: string
  children?: BrandNode[]
}

export const getKnowledgeList = post<PageResult<KnowledgeEntry>, KnowledgeQuery>('/kldb/appsearch/search', {
  header: quiet,
})
/** The layouts by template id. */
export const getTemplatesFields = get<Record<string, TemplateLayout>>('/kldb/templates/fields')
/** The tag of that id or name, with the tree below it. */
export const findTags = post<TagNode | null, { id?: string; name?: string }>('/kldb/tags/tree', {
  header: quiet,
})
export const tagsAll = post<unknown>('/kldb/tags/all', { header: quiet })
export const getAllBrands = get<BrandNode[]>('/kldb/brands/all')
