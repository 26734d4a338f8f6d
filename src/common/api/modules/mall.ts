import {
  del,
  get,
  namedGet,
  namedPost,
  post,
  put,
  quiet,
  type Id,
  type PageResult,
  type Paging,
} from '../operation'

/* Articles */

/** An article of one supplier channel. Prices are in yuan. */
export interface Commodity {
  /** Supplier channel, 1 to 4. */
  channelId: Id
  channelName: string
  extSkuId: string
  commodityName: string
  brand?: string
  modelType?: string
  image?: string
  /** The supplier's description, as markup. */
  introduction?: string
  /** Minimum order quantity. */
  moq?: number
  /** With tax; missing where the supplier has none. */
  price?: number
  /** Without tax. */
  nakedPrice?: number
  priceUnit?: string
  taxRate?: number
}

export interface ProductQuery extends Paging {
  keywords?: string
  priceLow?: Id
  priceHigh?: Id
  categoryName?: string
  /** These three are joined by commas. */
  categoryIds?: string
  brands?: string
  channelIds?: string
  provinceName?: string
  cityName?: string
  /** The region is the built-in one. */
  default?: boolean
  xfields?: string
  xorders?: string
}

/** The region whose goods the mall shows. */
export type QueryRegion = Pick<ProductQuery, 'provinceName' | 'cityName' | 'default'>

export const queryProductList = namedGet<PageResult<Commodity>, ProductQuery>(
  '/commodity/app/info/query/page/remote',
)
/** The categories and brands that a search can be narrowed to. */
export const queryAggregations = namedGet<
  { brands?: string[]; categories?: { id: string; name: string }[] },
  Pick<ProductQuery, 'keywords' | 'priceLow' | 'priceHigh' | 'channelIds'>
>('/commodity/app/info/query/aggregations')
export const queryProductDetail = get<Commodity, { channelId: Id; extSkuId: string }>(
  '/commodity/app/info/query/remote/{channelId}/{extSkuId}',
)

/** A quantity of one article, as stock, freight and orders ask for it. */
export interface SkuQuantity {
  channelId: Id
  extSkuId: string
  purchaseNumber: number
}

interface Region {
  provinceName: string
  provinceCode: string
  cityName: string
  cityCode: string
  county: string
}

export interface RegionalStock {
  stockStateDesc: string
  /** May hold markup. */
  deliveryTimeDesc: string
}

export const queryStockList = post<RegionalStock[], Region & { code: string; skuNums: SkuQuantity[] }>(
  '/commodity/app/stock/query/list',
  { header: quiet },
)

/* Cart */

export interface CartItem extends SkuQuantity {
  cartId: Id
  channelName: string
  checked: boolean
  /** Missing when the supplier no longer offers the article. */
  commodityInfo?: Commodity
}

/** Answers the id of the new cart line. */
export const addTocart = post<Id, Omit<CartItem, 'cartId' | 'commodityInfo'>>('/commodity/app/cart')
export const queryCartList = get<CartItem[]>('/commodity/app/cart/query/list')
export const delTocart = del<void, { cartId: Id }>('/commodity/app/cart/delete/{cartId}')
export const batchDelTocart = del<void, Id[]>('/commodity/app/cart/batch')
export const batchUpdateCart = put<void, Pick<CartItem, 'cartId' | 'purchaseNumber' | 'checked'>[]>(
  '/commodity/app/cart/batch',
)

/* Shipping addresses */

export interface ShippingAddress {
  destinationId: Id
  /** Area code of the county: its first two digits are the province's, its first four the city's. */
  code: string
  province: string
  city: string
  county: string
  /** Province, city and county, joined by "-". */
  name: string
  /** Street and house. */
  customName: string
  consignee: string
  contactValue: string
  /** 1 for the default address. */
  isDefault: number
}

export const queryDestinationList = get<ShippingAddress[]>('/commodity/app/destination/query/list')
export const addDestination = post<void, Omit<ShippingAddress, 'destinationId'>>('/commodity/app/destination')
export const editDestination = put<void, ShippingAddress>('/commodity/app/destination')
export const delDestination = del<void, { destinationId: Id }>('/commodity/app/destination/{destinationId}')

/* Placing an order */

/** Asks which articles can be delivered to the address. */
export const preCheck = namedPost<
  { extSkuId: string; canPurchase: boolean }[],
  ShippingAddress & { skuNums: SkuQuantity[] }
>('/commodity/app/order/orderSubmit/preCheck')
export const queryFreight = namedPost<
  { channelId: Id; freight: number }[],
  Region & { areaCode: string; skus: SkuQuantity[] }
>('/commodity/app/order/query/freight', { header: quiet })

/** A line of an order: the article with what the buyer wants of it. */
export interface OrderLine extends Commodity {
  /** Missing on an immediate purchase. */
  cartId?: Id
  purchaseNumber: number
  checked?: boolean
  itemPrice?: number
  /** The purchase item that the line is bought for. */
  deviceInfoId?: Id
}

/** The goods of one channel in an order; amounts are text with two decimals. */
export interface Settlement {
  channelId: Id
  unitPrice: string
  tax: string
  freight: Id
}

export interface OrderSubmission {
  /** 0 working days only, 1 any day. */
  dateType: number
  dateTypeName: string
  /** 0 ships what is in stock first, 1 when complete. */
  deliverType: number
  deliverTypeName: string
  payType: number
  remark: string
  purchaseFrom: Id
  repFrom: string
  destinationId: Id
  settlements: Settlement[]
  orderItems: OrderLine[]
  totalPrice: Id
  repNumber?: string
  /* Only when the order buys for a purchase request: */
  purchaseId?: Id
  purchaseLogicId?: Id
  repairOrderId?: Id
  teamTenantId?: Id
  deviceInfoId?: Id
}

/** Answers the purchase that holds the new orders. */
export const orderSubmit = post<{ purchaseLogicId: Id }, OrderSubmission>('/commodity/app/order/orderSubmit')

/* Orders */

/** An article within an order that was placed. */
export interface OrderedCommodity extends Pick<
  Commodity,
  'extSkuId' | 'commodityName' | 'image' | 'modelType' | 'priceUnit'
> {
  price: number
  itemId: Id
  channelId?: Id
  purchaseNumber: number
}

/** An order placed with one supplier channel. */
export interface MallOrder {
  orderId: Id
  orderNum: string
  /** The supplier's own number. */
  extOrderId: string
  channelId: Id
  /** 1 not confirmed, 2 confirmed, 3 cancelled, 4 completed. */
  status: number
  /** 1 delivered, 2 refused, 3 partly delivered, 4 out for delivery. */
  messageState?: number
  totalPrice: number
  totalTruePrice?: number
  freight: number
  commodities: OrderedCommodity[]
}

export const queryOrderList = get<MallOrder[], { purchaseId: Id }>('/commodity/app/order/query/list/online')

export interface MallOrderDetail extends Pick<
  MallOrder,
  'orderNum' | 'totalPrice' | 'freight' | 'commodities'
> {
  createdTime: string
  dateType: number
  deliverType: number
  repNumber?: string
  remark?: string
  taxPrice: number
  consignee: string
  contactValue: string
  areaName: string
}

export const queryOrderDetail = get<MallOrderDetail, { orderId: Id }>('/commodity/app/order/query/detail')

export interface TraceEvent {
  msgTime: string
  operator?: string
  content: string
}

export interface Parcel {
  transportOrder: string
  lastTrace?: TraceEvent
  orderTraces: TraceEvent[]
}

export const queryOnlineTrace = get<Parcel[], { purchaseId: Id }>(
  '/commodity/app/order/query/list/online/trace/{purchaseId}',
)
export const queryTraceDetail = get<Parcel[], { orderId: Id }>(
  '/commodity/app/order/query/list/online/trace/orderId/{orderId}',
)
/** The way of a parcel by its number, the latest event first. */
export const logisticsTrace = namedGet<TraceEvent[] | null, { transportOrder: string }>(
  '/commodity/app/logistics/trace',
)

/** Where the outside equipment shop takes the signed-in user over. */
export const getShopUrl = get<string>('/device/app/shop/getShopUrl')
