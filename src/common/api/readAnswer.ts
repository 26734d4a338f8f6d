/**
 * Fields of codes and counts. Some services send them as numbers and some as text; the app has them as numbers. Ids,
 * amounts and texts made of digits stay as they come, and so do the codes of the envelope.
 */
const numberFields = new Set(
  `
  state status type mode flag unpaid afterSales
  approveStatus assetStatus checkStatus collectorStatus operationStatus
  auditState auditType financeAuditState handleState itemState messageState overdueState planState quotationState resultState
  runState scanState taskState workState workingState
  billType subBillType sourceBillType typeId
  applyType collectionType companyType dailyPeriodType deliverType invoiceType jumpType membType messageType
  orderDeviceType orderType order_type payType paymentType paymentTypeCode planPeriodType preserveType
  productSourcesType productType recordType repairOrderType repUserType sortType subType subtype supportedPaymentType
  usageType
  cncFlag currentFlag delFlag haltFlag hangFlag helpFlag monitorFlag onlineFlag scanFlag splitFlag stockOutFlag
  transferFlag upPicFlag upVideoFlag vibrationFlag
  deviceQuickAdd expectedArrivalHours estimatedArrivalMinutes invoiceWay isDefault isPrint purchaseFrom purchaseWay
  reasonRule remarkRule repairEnable resourceId showAlert source subPurchaseFrom urgency
  current pages size total
  inContract overdueLevel overdueTime
  abnormalNum completeNum finishPasses finishUnpasses timeOutCompleteNum timeOutNum unfinishPasses
  deviceScore outRepairLimit quotationNum repairOrderCount totals warnTime
  `
    .trim()
    .split(/\s+/),
)

/** "07" and what is too long for a number keep their digits. */
function toNumber(value: unknown) {
  const number = typeof value === 'string' ? Number(value) : NaN
  return Number.isSafeInteger(number) && String(number) === value ? number : value
}

function readNumber(value: unknown) {
  const read = readRecord(value)
  return Array.isArray(read) ? read.map(toNumber) : toNumber(read)
}

/**
 * A record of the backend as the app has it: fields without a value, which come as null, are left out, and codes are
 * numbers. Lists lose their empty entries; among numbers these hold a place on an axis.
 */
function readRecord(value: unknown): unknown {
  if (!value || typeof value !== 'object') return value
  if (Array.isArray(value)) {
    const hasPlaces = value.some(entry => typeof entry === 'number')
    return hasPlaces ? value : value.filter(entry => entry !== null).map(readRecord)
  }
  return Object.fromEntries(
    Object.entries(value).flatMap(([name, entry]) => {
      // A page without records has an empty list of them.
      if (entry === null) return name === 'records' ? [[name, []]] : []
      return [[name, numberFields.has(name) ? readNumber(entry) : readRecord(entry)]]
    }),
  )
}

/** What an operation answers. A bare value of digits is a code, a count or an id. */
export const readAnswer = (data: unknown) => toNumber(readRecord(data))

const tokens = /"[^"\\]*(?:\\.[^"\\]*)*"|-?\d[\d.eE+-]*/g

/** Parses JSON in which ids may be longer than a number can hold: these become text. */
export function parseJson(text: string): unknown {
  const mayHaveLong = /(^|[[:,])\s*-?\d{16}/.test(text)
  const isLong = (token: string) => /^-?\d+$/.test(token) && !Number.isSafeInteger(Number(token))
  return JSON.parse(
    mayHaveLong ? text.replace(tokens, token => (isLong(token) ? `"${token}"` : token)) : text,
  )
}

/** The same for a record that comes as text within another. */
export const readJson = (text: string) => readRecord(parseJson(text))
